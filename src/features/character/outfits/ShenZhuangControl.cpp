#include "features/character/outfits/ShenZhuangControl.h"

#include "features/character/outfits/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"

namespace {

constexpr int32_t hat = 62;
struct Range {
    int32_t first, last;
};
const std::vector<Range> parts[] = {{{20, 30}, {hat, hat}}, {{31, 40}}, {{1, 11}}, {{1, 11}, {71, 76}}};

using Kind = ShenZhuangControl::Kind;
// Which of the player's classes wears it; 0 for what he wears in any of them.
size_t setOf(Kind kind) { return kind < Kind::Second ? 0 : static_cast<size_t>(kind) - 1; }

// What each chain begins with.
struct First {
    int32_t cid, type, part, sex, job;

    bool isFor(int32_t wanted, Kind kind) const {
        constexpr int32_t offered = 2, notOffered = 3, ofSecond = 4;
        bool isOfKind =
            kind < Kind::Second ? type == offered || type == notOffered : type == ofSecond + kind - Kind::Second;
        return part == wanted && isOfKind && (!sex || sex == myself().gender) &&
               (!job || job == session<UserData>().funArr[setOf(kind)]);
    }
};
struct Firsts : Owner {
    std::vector<First> all;

    Firsts() {
        for (const Value::Field& row : table("shenzhuang_hc").fields())
            if (const Value& item = table("item")[row.key.s()]; item.i("equip_lvl") == 1)
                all.push_back({row.key.i(), row.value.i("show_type"), item.i("part"), item.i("sex"), item.i("job")});
    }
};

}  // namespace

static const Refusal making(ByCode, {makeOutfit});

const Value& ShenZhuangControl::rowOf(int32_t cid) { return table("shenzhuang_hc")[cid]; }

std::shared_ptr<const EquipVO> ShenZhuangControl::wornAt(int32_t part, Kind kind) {
    auto& items = session<ItemDataManager>();
    if (kind < Second) return items.getDataByPart(part);
    return std::dynamic_pointer_cast<const EquipVO>(items.getByserProvse(SequenceUtil::funSeqArr[setOf(kind)] + part));
}

int32_t ShenZhuangControl::nextOf(int32_t part, Kind kind) {
    if (session<UserData>().funArr.size() <= setOf(kind)) return 0;
    if (auto worn = wornAt(part, kind)) return rowOf(worn->cid).i("nextid");
    constexpr int32_t secondOfPairs[] = {5, 7, 35, 37};  // they take what is made for the first as well
    for (int32_t first = has(secondOfPairs, part) ? part - 1 : part; part >= first; --part)
        for (const First& piece : session<Firsts>().all)
            if (piece.isFor(part, kind)) return piece.cid;
    return 0;
}

bool ShenZhuangControl::canMake(int32_t cid) {
    const Value& row = rowOf(cid);
    return cid && hasReached(row.i("hecheng_lvl")) && Needed(row).isThere();
}

bool ShenZhuangControl::isWaiting(int32_t part, Kind kind) {
    return (kind != Divine || wornAt(part)) && canMake(nextOf(part, kind));
}

bool ShenZhuangControl::isWaiting(Kind kind) {
    for (auto [first, last] : parts[kind])
        for (int32_t part = first; part <= last; ++part)
            if (isWaiting(part, kind)) return true;
    return false;
}

namespace {

const RedDot divine("rongzhuang", 0, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Divine); });
const RedDot soul("rongzhuang", 1, [] { return ShenZhuangControl::isWaiting(ShenZhuangControl::Soul); });
const RedDot classes("rongzhuang", 2, [] {
    return ShenZhuangControl::isWaiting(ShenZhuangControl::Second) ||
           ShenZhuangControl::isWaiting(ShenZhuangControl::Third);
});
const Controller<ShenZhuangControl> shenZhuangControl;

// For scripts.
template <ShenZhuangControl::Kind... kinds> bool isWaiting() { return (ShenZhuangControl::isWaiting(kinds) || ...); }
// The first pieces of all that he can wear.
std::vector<Value> getShopArr() {
    std::vector<Value> all;
    for (const First& piece : session<Firsts>().all)
        if (any(std::array{Kind::Divine, Kind::Second, Kind::Third}, [&](Kind kind) {
                return setOf(kind) < session<UserData>().funArr.size() && piece.isFor(piece.part, kind);
            })) {
            all.push_back(ShenZhuangControl::rowOf(piece.cid));
            all.back().set("id", piece.cid);
        }
    return all;
}
const OfferAs outfits[] = {
    {"ShenZhuangControl.getShopArr", getShopArr},
    {"ShenZhuangControl.s_hecheng",
     [](int32_t cid, OwnSlot worn, int32_t count) { session<ShenZhuangControl>().s_hecheng(cid, worn, count); }, 0},
    {"ShenZhuangControl.canUp",
     [](int32_t cid) { return ShenZhuangControl::canMake(ShenZhuangControl::rowOf(cid).i("nextid")); }},
    {"ShenZhuangControl.tishi", Told{[] { return RedDot::isOn("rongzhuang", 0); }}},
    {"ShenZhuangControl.huntishi", Told{isWaiting<Kind::Soul>}},
    {"ShenZhuangControl.juetishi", Told{isWaiting<Kind::Second>}},
    {"ShenZhuangControl.luntishi", Told{isWaiting<Kind::Third>}},
    {"ShenZhuangControl.duihuanTishi", Told{[] { return RedDot::isOn("rongzhuang", 3); }}},
    {"ShenZhuangControl.getTishi", [] { return RedDot::isOn("rongzhuang"); }},
};

}  // namespace
