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

// Whether the player's wings or his mount have the tier that is needed to put this gear on them. True for all parts
// that aren't such gear.
bool isCarried(int32_t part) {
    constexpr int32_t tiersOfGear = 34;
    bool isForWings = EqConst::isWingPart(part);
    if (!isForWings && !EqConst::isMaJuPart(part)) return true;
    auto wings = wornAt(EqConst::WING);
    int32_t wingsId = wings ? wings->cid : 0;
    const Value& bearer = table("item")[isForWings ? wingsId : session<GameStatic>().mcid];
    return !bearer.isNull() && bearer.i("equip_lvl") >= table("fight_sundry")[tiersOfGear][part].i();
}

bool isBetterFor(const EquipVO& equip, int32_t job) {
    return ItemUtil::canZhuangBeiJob(equip, job) && ItemUtil::isStronger(equip, job);
}
bool isBetterForOther(const EquipVO& equip) {
    return any(session<UserData>().funArr,
               [&](int32_t job) { return job != myself().faction && isBetterFor(equip, job); });
}

Better isBetter(const DragVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip || !equip->part || SequenceUtil::isBodySeq(equip->id)) return Better::None;
    // Some equipment, such as the shield, is always worn. The player improves it, but he can't exchange it.
    if (!EqConst::canXieXia(equip->part) || !isCarried(equip->part)) return Better::None;
    if (EqConst::isMajuType(equip->type)) {  // gear of mounts has no attributes, so its tier is compared
        auto worn = wornAt(equip->part);
        return !worn || equip->equip_lvl > worn->equip_lvl ? Better::Now : Better::None;
    }
    if (isBetterFor(*equip, myself().faction)) return Better::Now;
    return isBetterForOther(*equip) ? Better::OtherClass : Better::None;
}

// Whether a red dot recommends the player to use the item. The column "baoshi" says how many items of this kind he must
// have for that; 0 means never. A gift is only recommended from the day on which it can be opened.
bool isUseRecommended(const DragVO& item) {
    constexpr int32_t dayOfGifts = 1;  // the index of the present day in the list of special numbers
    auto* props = dynamic_cast<const PropsVO*>(&item);
    const Value& row = table("item")[item.cid];
    int32_t neededCount = row.i("baoshi");
    if (!props || !neededCount || item.counts < neededCount) return false;
    if (!hasReached(row.i("lvl"))) return false;
    const Value& gift = table("gamegift")[item.cid];
    if (!gift.isNull()) {
        int32_t day = gift["award"][0].i("day");
        return day > 0 && session<XinHuoDongGanS>().teshu[dayOfGifts] >= day;
    }
    return session<ItemUses>().ofUse(*props) > 0;
}

// How many pieces of a kind the forge needs to improve the equipment that the player wears up to the highest level.
int32_t neededByForge(int32_t cid) {
    int32_t count = 0;
    for (const auto& item : session<ItemDataManager>().getEQarrByIndex(0)) {
        auto worn = asEquip(item);
        const Value& levels = table("dazao")[worn ? worn->cid : 0];
        for (int level = worn ? worn->reglvl : 0; level < static_cast<int>(levels.size()); ++level)
            if (levels[level].i("sub_item") == cid) count += levels[level].i("sub_num");
    }
    return count;
}
// Whether the player should keep this piece of equipment for the forge. If he has more of its kind than the forge
// needs, he should keep the first ones.
bool isNeededByForge(const DragVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip || !ItemUtil::isCanHuiByXilian(*equip)) return false;
    int32_t needed = neededByForge(item.cid);
    auto isBefore = [&](const PropsVO& other) {
        return other.cid == item.cid && other.id < item.id && ItemUtil::isCanHuiByXilian(other);
    };
    return needed && needed > ItemUtil::countOthers(*equip, isBefore);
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
