/*
 * Builds an item from what `cid` alone determines, then overwrites it with the values that the
 * message carries for this one piece; slotIndex() later derives the place in a container from the
 * slot number stored here.
 */
#include "gamedata/ItemRecord.h"

#include "base/lists.h"
#include "gamedata/ItemUses.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/Spirits.h"

namespace {

bool isWornSpirit(const EquipVO& equip) {
    return SequenceUtil::GetType(equip.id) == SequenceUtil::YuanXQ && Spirits::isPart(equip.part);
}

}  // namespace

// Creates the item that the message describes. Null when `cid` is not the id of an item.
std::shared_ptr<PropsVO> ItemRecord::make() const {
    auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(cid));
    if (!item) return nullptr;
    item->id = usualSlot(seq);
    item->counts = counts;
    item->bind = bind != 0;
    item->exp_qiu = exp_qiu;
    item->exp_ci = exp_ci;
    item->exp_vipci = exp_vipci;
    constexpr int32_t bottles[] = {ItemUses::Inner, ItemUses::Experience, ItemUses::ZhiShen};
    constexpr int32_t partlyFull = 1, full = 2;
    // With an item_copper of 100, an exp_qiu of 99 gives 1 and 100 gives 2; at 0 qiu_san stays as
    // it was.
    if (has(bottles, item->type) && exp_qiu > 0) item->qiu_san = exp_qiu < item->item_copper ? partlyFull : full;
    if (auto* equip = dynamic_cast<EquipVO*>(item.get())) {
        equip->reglvl = reglvl;
        equip->qlvl = qlvl;
        equip->jianding = jianding;
        equip->lucky = lucky;
        if (never) equip->lastTime = never;  // this item may last longer than others of its kind
        equip->never = never;
        equip->chongzhu = chongzhu;
        // The check reads the item's id, so this must come after the slot number was stored.
        equip->chuan = isWornSpirit(*equip);
        if (Spirits::isPart(equip->part)) equip->regnum = exp_qiu;
    }
    return item;
}

int32_t slotIndex(const PropsVO& item) {
    if (SequenceUtil::isBodySeq(item.id)) return item.id % 100 - 1;
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    // A number ending in 005 gives index 4, or 5 if `chuan` is set.
    return item.id % 1000 - 1 + (equip ? equip->chuan : 0);
}
