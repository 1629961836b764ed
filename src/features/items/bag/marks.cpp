// What the marks on items tell the player: that one is better than what he wears, or can be used now.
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

// Gear needs wings or a mount that are good enough to carry it.
bool isCarried(int32_t part) {
    bool isForWings = EqConst::isWingPart(part);
    if (!isForWings && !EqConst::isMaJuPart(part)) return true;
    auto wings = wornAt(EqConst::WING);
    const Value& bearer =
        isForWings ? table("item")[wings ? wings->cid : 0] : table("item")[session<GameStatic>().mcid];
    return !bearer.isNull() && bearer.i("equip_lvl") >= table("fight_sundry")[34][part].i();
}

bool helps(const EquipVO& equip, int32_t job) {
    return ItemUtil::canZhuangBeiJob(equip, job) && ItemUtil::isStronger(equip, job);
}
bool helpsOther(const EquipVO& equip) {
    return any(session<UserData>().funArr, [&](int32_t job) { return job != myself().faction && helps(equip, job); });
}

Better isBetter(const DragVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip || !equip->part || SequenceUtil::isBodySeq(equip->id)) return Better::None;
    // What grows on him, as shields and stars do, nobody puts on.
    if (!EqConst::canXieXia(equip->part) || !isCarried(equip->part)) return Better::None;
    // Gear of mounts has no attributes of its own.
    if (EqConst::isMajuType(equip->type)) {
        auto worn = wornAt(equip->part);
        return !worn || equip->equip_lvl > worn->equip_lvl ? Better::Now : Better::None;
    }
    if (helps(*equip, myself().faction)) return Better::Now;
    return helpsOther(*equip) ? Better::OtherClass : Better::None;
}

constexpr int32_t dayOfGifts = 1;  // among the special numbers of activities

// `baoshi` of them are worth using, unless none is of use. Gifts count from their day on, and others never.
bool isTishiUseItem(const DragVO& item) {
    auto* props = dynamic_cast<const PropsVO*>(&item);
    const Value& row = table("item")[item.cid];
    int32_t enough = row.i("baoshi");
    if (!props || !enough || item.counts < enough || !hasReached(row.i("lvl"))) return false;
    if (const Value& gift = table("gamegift")[item.cid]; !gift.isNull()) {
        int32_t day = gift["award"][0].i("day");
        return day > 0 && session<XinHuoDongGanS>().teshu[dayOfGifts] >= day;
    }
    return session<ItemUses>().ofUse(*props) > 0;
}

// The forge takes others of a kind for what he wears, until that can become no better: of several the first ones.
bool canDaZao(const DragVO& item) {
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip || !ItemUtil::isCanHuiByXilian(*equip)) return false;
    int32_t wanted = 0;
    for (const auto& there : session<ItemDataManager>().getEQarrByIndex(0)) {
        auto worn = asEquip(there);
        const Value& levels = table("dazao")[worn ? worn->cid : 0];
        for (int level = worn ? worn->reglvl : 0; level < static_cast<int>(levels.size()); ++level)
            if (levels[level].i("sub_item") == item.cid) wanted += levels[level].i("sub_num");
    }
    auto isBefore = [&](const PropsVO& other) {
        return other.cid == item.cid && other.id < item.id && ItemUtil::isCanHuiByXilian(other);
    };
    return wanted && wanted > ItemUtil::countOthers(*equip, isBefore);
}

// For scripts: with `byLevel` only what he may wear by now, and with `kept` all that is too good to be recycled.
using AnyEquip = std::shared_ptr<const EquipVO>;
template <bool (*isPart)(int32_t)> void offerGear() {
    for (const auto& item : session<ItemDataManager>().bagEquip())
        if (isPart(item->part)) ItemDataManager::offerToWear(asEquip(item));
}
const OfferAs betterEquipment[] = {
    {"ZhuangBeiTishiView.canPlayerTishi",
     [](AnyEquip equip, bool byLevel) {
         return equip && (!byLevel || hasReached(equip->uselvl)) && isBetter(*equip) == Better::Now;
     },
     true},
    {"ZhuangBeiTishiView.canOtherAdd",
     [](AnyEquip equip, bool kept, bool byLevel) {
         if (!equip || equip->part > 100 || EqConst::isWingPart(equip->part) || EqConst::isMaJuPart(equip->part))
             return false;
         if (kept && equip->uselvl > ItemUtil::huishouMaxLvl()) return true;
         return (!(kept || byLevel) || hasReached(equip->uselvl)) && helpsOther(*equip);
     },
     true, false},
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
const Answer usable(Hooks::isTishiUseItem, isTishiUseItem);
const Answer forged(Hooks::canDaZao, canDaZao);

}  // namespace
