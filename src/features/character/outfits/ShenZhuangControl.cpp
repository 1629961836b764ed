#include "features/character/outfits/ShenZhuangControl.h"

#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"

namespace {

constexpr int32_t hat = 62;
struct Range {
    int32_t first, last;
};
constexpr Range parts[] = {{20, 30}, {31, 40}};

}  // namespace

ShenZhuangControl::ShenZhuangControl() {
    reply(502302, [] {});
    addEvent("eqdata_update", [] {
        SendEvent("youshangshowgantan", std::string(MenuParams::RONGZHUANG), isWaiting(Divine) || isWaiting(Soul));
    });
}

const Value& ShenZhuangControl::rowOf(int32_t cid) { return table("shenzhuang_hc")[cid]; }

int32_t ShenZhuangControl::nextOf(int32_t part) {
    if (auto worn = session<ItemDataManager>().getDataByPart(part)) return rowOf(Value(worn->cid).i()).i("nextid");
    for (const Value::Field& row : table("shenzhuang_hc").fields()) {
        const Value& item = table("item")[row.key.s()];
        if (item.i("part") == part && item.i("equip_lvl") == 1) return row.key.i();
    }
    return 0;
}

bool ShenZhuangControl::canMake(int32_t cid) {
    const Value& row = rowOf(cid);
    return cid && hasReached(row.i("hecheng_lvl")) &&
           session<ItemDataManager>().getItemCntByItemCid(row.i("sub_item")) >= row.i("sub_num");
}

bool ShenZhuangControl::isWaiting(Kind kind) {
    for (int32_t part = parts[kind].first; part <= parts[kind].last; ++part)
        if (canMake(nextOf(part))) return true;
    return kind == Divine && canMake(nextOf(hat));
}

namespace {

const RedDot divine("rongzhuang", 0, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Divine); });
const RedDot soul("rongzhuang", 1, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Soul); });
const Registered<ShenZhuangControl> entered;

}  // namespace
