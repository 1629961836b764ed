#include "gamedata/AnCategory.h"

#include "gamedata/Definitions.h"

namespace {

std::string model(const std::string& name, bool isFemale) { return isFemale ? name + "_2" : name; }

}  // namespace

std::string AnCategory::getjid(const Value& row, const std::string& id) {
    return row["jid"].truthy() ? row.s("jid") : id;
}
std::string AnCategory::getjid(const std::string& cid) { return getjid(table("item")[cid], cid); }

std::string AnCategory::getUserEQ(const std::string& cid, int gender) { return model(getjid(cid), gender != 1); }
std::string AnCategory::getUserShiZhuang(const std::string& cid, int gender) { return getUserEQ_b(cid, gender, true); }
std::string AnCategory::getUserCloth(const std::string& cid, int gender) { return getUserCloth_B(cid, gender, true); }

std::string AnCategory::getUserEQ_b(const std::string& id, int gender, bool isItem) {
    return model(isItem ? getjid(id) : id, gender == 2);
}

std::string AnCategory::getUserCloth_B(const std::string& id, int gender, bool isItem) {
    const Value& row = table("item")[id];
    return model(isItem ? getjid(id) : id, gender != 1 && !row.isNull() && !row.i("sex"));
}
