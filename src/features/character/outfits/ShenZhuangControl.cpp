#include "features/character/outfits/ShenZhuangControl.h"

#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"

namespace {

constexpr int32_t hat = 62, firstOfClasses = 4;
struct Range {
    int32_t first, last;
};
constexpr Range parts[] = {{20, 30}, {31, 40}, {1, 11}, {1, 11}};

using Kind = ShenZhuangControl::Kind;
// Which of the player's classes wears it; 0 for what he wears in any of them.
size_t setOf(Kind kind) { return kind < Kind::Second ? 0 : static_cast<size_t>(kind) - 1; }

bool isFirst(const Value::Field& row, int32_t part, Kind kind) {
    const Value& item = table("item")[row.key.s()];
    int32_t type = row.value.i("show_type");
    if (item.i("equip_lvl") != 1 || item.i("part") != part) return false;
    if (kind < Kind::Second) return type < firstOfClasses;
    return type == firstOfClasses + kind - Kind::Second && item.i("job") == session<UserData>().funArr[setOf(kind)];
}

}  // namespace

ShenZhuangControl::ShenZhuangControl() {
    reply(502302, [] {});
    addEvent(Events::eqdata_update, [] {
        SendEvent(Events::youshangshowgantan, MenuParams::RONGZHUANG, RedDot::isOn(MenuParams::RONGZHUANG));
    });
}

const Value& ShenZhuangControl::rowOf(int32_t cid) { return table("shenzhuang_hc")[cid]; }

std::shared_ptr<const EquipVO> ShenZhuangControl::wornAt(int32_t part, Kind kind) {
    auto& items = session<ItemDataManager>();
    if (kind < Second) return items.getDataByPart(part);
    return std::dynamic_pointer_cast<const EquipVO>(items.getByserProvse(SequenceUtil::funSeqArr[setOf(kind)] + part));
}

int32_t ShenZhuangControl::nextOf(int32_t part, Kind kind) {
    if (session<UserData>().funArr.size() <= setOf(kind)) return 0;
    if (auto worn = wornAt(part, kind)) return rowOf(Value(worn->cid).i()).i("nextid");
    bool isSecondOfPair = kind >= Second && (part == 5 || part == 7);
    for (const Value::Field& row : table("shenzhuang_hc").fields())
        if (isFirst(row, part - isSecondOfPair, kind)) return row.key.i();
    return 0;
}

bool ShenZhuangControl::canMake(int32_t cid) {
    const Value& row = rowOf(cid);
    return cid && hasReached(row.i("hecheng_lvl")) &&
           session<ItemDataManager>().getItemCntByItemCid(row.i("sub_item")) >= row.i("sub_num");
}

bool ShenZhuangControl::isWaiting(Kind kind) {
    for (int32_t part = parts[kind].first; part <= parts[kind].last; ++part)
        if (canMake(nextOf(part, kind))) return true;
    return kind == Divine && canMake(nextOf(hat));
}

namespace {

const RedDot divine("rongzhuang", 0, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Divine); });
const RedDot soul("rongzhuang", 1, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Soul); });
const RedDot classes("rongzhuang", 2, [] {
    return ShenZhuangControl::isWaiting(ShenZhuangControl::Second) ||
           ShenZhuangControl::isWaiting(ShenZhuangControl::Third);
});
const Controller<ShenZhuangControl> entered;

}  // namespace
