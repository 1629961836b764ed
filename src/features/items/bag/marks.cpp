// The rules for the marks on items: that a piece of equipment is better than the worn one, or that an item can be used.
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/hooks.h"
#include "script/Offer.h"

namespace {

// Gear can be put on the player's wings or on his mount, if these have a certain tier. Returns whether they have the
// tier for gear of this part. For parts of other equipment it is always true.
bool canCarryGear(int32_t part) {
    constexpr int32_t tiersForGear = 34;  // the row with the needed tier for each part
    bool isForWings = EqConst::isWingPart(part), isForMount = EqConst::isMaJuPart(part);
    if (!isForWings && !isForMount) return true;
    int32_t carrierId = 0;  // the wings or the mount; 0 for none
    if (isForMount) carrierId = session<GameStatic>().mcid;
    else if (auto wings = wornAt(EqConst::WING)) carrierId = wings->cid;
    const Value& carrier = table("item")[carrierId];
    int32_t neededTier = table("fight_sundry")[tiersForGear][part].i();
    return !carrier.isNull() && carrier.i("equip_lvl") >= neededTier;
}

bool isBetterFor(const EquipVO& equip, int32_t job) {
    return ItemUtil::canZhuangBeiJob(equip, job) && ItemUtil::isStronger(equip, job);
}
bool isBetterForOther(const EquipVO& equip) {
    return any(session<UserData>().funArr,
               [&](int32_t job) { return job != myself().faction && isBetterFor(equip, job); });
}

// Whether an item is better than what the player wears in its place, with his present class or with another one.
Better isBetter(const DragVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip || !equip->part) return Better::None;
    bool isWorn = SequenceUtil::isBodySeq(equip->id);
    if (isWorn) return Better::None;
    // Some equipment, such as the shield, is always worn. The player improves it, but he can't exchange it.
    bool canExchange = EqConst::canXieXia(equip->part);
    if (!canExchange || !canCarryGear(equip->part)) return Better::None;
    if (EqConst::isMajuType(equip->type)) {  // gear of mounts has no attributes, so its tier is compared
        auto worn = wornAt(equip->part);
        return !worn || equip->equip_lvl > worn->equip_lvl ? Better::Now : Better::None;
    }
    if (isBetterFor(*equip, myself().faction)) return Better::Now;
    return isBetterForOther(*equip) ? Better::OtherClass : Better::None;
}

// Whether a red dot recommends the player to use the item. The column "baoshi" says how many items of this kind he must
// have for that; 0 means never. Some gifts can only be opened from a certain day of the player's sign-ins on, and
// aren't recommended before.
bool isUseRecommended(const DragVO& item) {
    auto* props = dynamic_cast<const PropsVO*>(&item);
    const Value& row = table("item")[item.cid];
    int32_t neededCount = row.i("baoshi");
    if (!props || !neededCount || item.counts < neededCount) return false;
    if (!hasReached(row.i("lvl"))) return false;
    const Value& gift = table("gamegift")[item.cid];
    if (!gift.isNull()) {
        int32_t day = gift["award"][0].i("day");
        return day > 0 && session<XinHuoDongGanS>().teshu[XinHuoDongGanS::SignInDay] >= day;
    }
    return session<ItemUses>().ofUse(*props) > 0;
}

// The forge (打造) raises the level of worn equipment, and uses up other equipment for that. Returns how many items of
// the kind `cid` it would use up to raise everything that the player wears with his first class to the highest level.
int32_t neededByForge(int32_t cid) {
    int32_t count = 0;
    for (const auto& item : session<ItemDataManager>().getEQarrByIndex(0)) {
        auto worn = asEquip(item);
        if (!worn) continue;
        const Value& costs = table("dazao")[worn->cid];  // the row with the index 0 is the price of level 1
        for (int level = worn->reglvl; level < static_cast<int>(costs.size()); ++level)
            if (costs[level].i("sub_item") == cid) count += costs[level].i("sub_num");
    }
    return count;
}
// Whether the player should keep this piece of equipment for the forge. If he has more items of its kind than the forge
// needs, he should only keep those in the first slots.
bool isNeededByForge(const DragVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip || !ItemUtil::isCanHuiByXilian(*equip)) return false;
    int32_t needed = neededByForge(item.cid);
    if (!needed) return false;
    auto isKeptFirst = [&](const PropsVO& other) {
        return other.cid == item.cid && other.id < item.id && ItemUtil::isCanHuiByXilian(other);
    };
    return ItemUtil::countOthers(*equip, isKeptFirst) < needed;
}

// For scripts.
using AnyEquip = std::shared_ptr<const EquipVO>;
// Offers the player to put on the equipment in his bag for which `isPart` is true.
template <bool (*isPart)(int32_t)> void offerGear() {
    for (const auto& item : session<ItemDataManager>().bagEquip())
        if (isPart(item->part)) ItemDataManager::offerToWear(asEquip(item));
}
// Whether the equipment is better for another of the player's classes. With `byLevel` he must have reached its level.
// With `kept` it is also enough that its level is too high to be recycled.
bool isForOtherClass(const AnyEquip& equip, bool kept, bool byLevel) {
    if (!equip || equip->part > 100) return false;
    if (EqConst::isWingPart(equip->part) || EqConst::isMaJuPart(equip->part)) return false;
    if (kept && equip->uselvl > ItemUtil::huishouMaxLvl()) return true;
    bool needsLevel = kept || byLevel;
    return (!needsLevel || hasReached(equip->uselvl)) && isBetterForOther(*equip);
}
const OfferAs betterEquipment[] = {
    {"ZhuangBeiTishiView.canPlayerTishi",
     [](AnyEquip equip, bool byLevel) {
         return equip && (!byLevel || hasReached(equip->uselvl)) && isBetter(*equip) == Better::Now;
     },
     true},
    {"ZhuangBeiTishiView.canOtherAdd", isForOtherClass, true, false},
    {"ZhuangBeiTishiView.addVo",
     [](std::optional<ItemDataManager::Equip> equip) {
         if (equip && *equip) ItemDataManager::offerToWear(*equip);
     }},
    {"ItemDataManager.UpZhuanBeiTishi", offerGear<[](int32_t) { return true; }>},
    {"ZhuangBeiTishiView.cheakWing", offerGear<EqConst::isWingPart>},
    {"ZhuangBeiTishiView.cheakZuoQi", offerGear<EqConst::isMaJuPart>},
    {"ProTiShiView.addPro",
     [](std::optional<ItemDataManager::Item> item) {
         if (item && *item) ItemDataManager::offerToUse(*item);
     }},
};

const Answer better(Hooks::isBetter, isBetter);
const Answer usable(Hooks::isTishiUseItem, isUseRecommended);
const Answer forged(Hooks::canDaZao, isNeededByForge);

}  // namespace
