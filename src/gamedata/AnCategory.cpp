#include "gamedata/AnCategory.h"

#include "gamedata/Definitions.h"

namespace {

std::string model(const std::string& name, bool isFemale) { return isFemale && !name.empty() ? name + "_2" : name; }

}  // namespace

std::string AnCategory::getjid(const Value& row, const std::string& id) {
    return row["jid"].truthy() ? row.s("jid") : id;
}
std::string AnCategory::getjid(int32_t cid) { return cid ? getjid(table("item")[cid], std::to_string(cid)) : ""; }

std::string AnCategory::getWings(int32_t look) {
    for (const Value::Field& wings : table("wing_level").fields())
        if (look && wings.value.i("zssz") == look) return getjid(wings.key.i());
    return getjid(look);
}

std::string AnCategory::getUserEQ(int32_t cid, int gender) { return model(getjid(cid), gender != 1); }
std::string AnCategory::getUserCloth(int32_t cid, int gender) {
    return cid ? getUserCloth_B(std::to_string(cid), gender, true) : "";
}

std::string AnCategory::getUserEQ_b(const std::string& id, int gender, bool isItem) {
    return model(isItem ? getjid(table("item")[id], id) : id, gender == 2);
}

std::string AnCategory::getUserCloth_B(const std::string& id, int gender, bool isItem) {
    const Value& row = table("item")[id];
    return model(isItem ? getjid(table("item")[id], id) : id, gender != 1 && !row.isNull() && !row.i("sex"));
}
