/*
 * Turns items and table rows into the names of their models. getjid() gives the base name, shared
 * or the id itself, and modelFor() adds the ending for women last.
 */
#include "gamedata/AnCategory.h"

#include "gamedata/Definitions.h"

namespace {

std::string modelFor(bool isFemale, const std::string& name) { return isFemale && !name.empty() ? name + "_2" : name; }

}  // namespace

std::string AnCategory::getjid(const Value& row, const std::string& id) {
    return row["jid"].truthy() ? row.s("jid") : id;
}
std::string AnCategory::getjid(int32_t cid) { return cid ? getjid(table("item")[cid], std::to_string(cid)) : ""; }

std::string AnCategory::getWings(int32_t look) {
    if (!look) return "";
    // The first row whose "zssz" equals the look wins, and its key is the item. Without a match,
    // `look` itself is taken as the item.
    for (const Value::Field& wings : table("wing_level").fields())
        if (wings.value.i("zssz") == look) return getjid(wings.key.i());
    return getjid(look);
}

std::string AnCategory::getUserEQ(int32_t cid, int gender) { return modelFor(gender != 1, getjid(cid)); }
std::string AnCategory::getUserCloth(int32_t cid, int gender) {
    return cid ? getUserCloth_B(std::to_string(cid), gender, true) : "";
}

std::string AnCategory::getUserEQ_b(const std::string& id, int gender, bool isItem) {
    std::string name = isItem ? getjid(table("item")[id], id) : id;
    return modelFor(gender == 2, name);
}

std::string AnCategory::getUserCloth_B(const std::string& id, int gender, bool isItem) {
    const Value& row = table("item")[id];
    std::string name = isItem ? getjid(row, id) : id;
    // A row without a sex, or with 0, is for both. Without a row the name stays unchanged, even
    // for women.
    bool isForBoth = !row.isNull() && !row.i("sex");
    return modelFor(gender != 1 && isForBoth, name);
}
