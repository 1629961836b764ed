#include "screens/whyDear.h"

#include "base/lists.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"

// Whether the player wears nothing on this part of the body. He wears two pieces of some kinds, such as rings.
static bool hasRoomFor(int32_t part) { return !wornAt(part) || (ItemUtil::isPair(part) && !wornAt(part + 1)); }

// The reason why the player shouldn't lose this item, for a question before he sells it or gives it away. Empty when he
// won't miss it.
std::string whyThisOne(const PropsVO& item) {
    if (SequenceUtil::isBodySeq(item.id)) return "正穿在身上";
    std::string improvements = ItemUtil::workOn(item);
    if (!improvements.empty()) return "带有" + improvements;
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip) return "";
    int32_t wearingClass = ItemUtil::neededBy(*equip);  // which of the player's classes would wear it, or 0
    if (wearingClass) {
        bool isOtherClass = wearingClass != myself().faction;
        if (isOtherClass) return MoreUtil::jobName(wearingClass) + "用得着";
        return hasRoomFor(equip->part) ? "身上有空位" : "比身上的更好";
    }
    // Equipment that nobody would wear may still be needed for an inheritance, the collection, an awakening or the
    // forge.
    if (Hooks::canChuanCheng(item)) return "传承还用得着";
    if (Hooks::isGanShouCang(item)) return "收藏还用得着";
    if (Hooks::canDuiHuan(item)) return "觉醒还用得着";
    return Hooks::canDaZao(item) ? "打造还用得着" : "";
}

bool isRare(const PropsVO& item) {
    constexpr int32_t rare = 4;
    return !dynamic_cast<const EquipVO*>(&item) && item.color >= rare;
}

std::string whyDear(const PropsVO& item) {
    std::string why = whyThisOne(item);
    return why.empty() && isRare(item) ? "稀有" : why;
}

bool isUseless(const EquipVO& equip) {
    return ItemUtil::isRecycled(equip) && whyDear(equip).empty() && ItemUtil::canHuiShou2(equip);
}

std::string withReason(const PropsVO& item, int64_t count) {
    std::string why = whyDear(item), name = item.name + (count > 1 ? "x" + std::to_string(count) : "");
    return why.empty() ? name : name + "（" + why + "）";
}

std::string withReason(const Several& things) {
    Several kinds;
    for (const auto& [item, count] : things) {
        auto* same = findIn(kinds, withReason(*item), [](const auto& kind) { return withReason(*kind.first); });
        if (same) same->second += count;
        else kinds.push_back({item, count});
    }
    std::string all;
    for (const auto& [item, count] : kinds) all += (all.empty() ? "" : "、") + withReason(*item, count);
    return all;
}

std::string whyInVain(int32_t cid) {
    auto another = asEquip(MoreUtil::getVobycid(cid));
    if (!another) return "";
    if (!ItemUtil::canAllFunZhuangBei(*another)) return "你穿不了" + another->name + "，";
    // Is compared with the player's own pieces as the last among equals, so that one of those is preferred to it.
    another->id = INT32_MAX;
    another->bind = true;
    if (!whyDear(*another).empty()) return "";
    return (ItemUtil::isSpare(*another) ? "你已拥有" + another->name : "你已有" + another->name + "或更好的") + "，";
}
