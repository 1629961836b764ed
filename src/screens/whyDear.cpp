#include "screens/whyDear.h"

#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"

static bool hasRoomFor(int32_t part) { return !wornAt(part) || (ItemUtil::isPair(part) && !wornAt(part + 1)); }

// What makes this one dear, whatever others of its kind are worth.
static std::string whyThisOne(const PropsVO& item) {
    if (SequenceUtil::isBodySeq(item.id)) return "正穿在身上";
    if (std::string work = ItemUtil::workOn(item); !work.empty()) return "带有" + work;
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip) return "";
    if (int32_t job = ItemUtil::neededBy(*equip); job && job != myself().faction)
        return MoreUtil::jobName(job) + "用得着";
    else if (job) return hasRoomFor(equip->part) ? "身上有空位" : "比身上的更好";
    if (Hooks::canChuanCheng(item)) return "传承还用得着";
    if (Hooks::isGanShouCang(item)) return "收藏还用得着";
    return Hooks::canDaZao(item) ? "打造还用得着" : "";
}

// Of equipment its quality says little: he has better.
std::string whyDear(const PropsVO& item) {
    constexpr int32_t rare = 4;
    std::string why = whyThisOne(item);
    bool isRare = why.empty() && !dynamic_cast<const EquipVO*>(&item) && item.color >= rare;
    return isRare ? "稀有" : why;
}

bool isUseless(const EquipVO& equip) {
    return ItemUtil::canHuiShou(equip) && whyDear(equip).empty() && ItemUtil::canHuiShou2(equip);
}

std::string withReason(const PropsVO& item, int64_t count) {
    std::string why = whyDear(item), name = item.name + (count > 1 ? "x" + std::to_string(count) : "");
    return why.empty() ? name : name + "（" + why + "）";
}

std::string whyInVain(int32_t cid) {
    auto another = asEquip(MoreUtil::getVobycid(cid));
    if (!another) return "";
    if (!ItemUtil::canAllFunZhuangBei(*another)) return "您穿不了" + another->name + "，";
    another->id = INT32_MAX, another->bind = true;  // those that he has come first
    if (!whyDear(*another).empty()) return "";
    return (ItemUtil::isSpare(*another) ? "您已拥有" + another->name : "您已有" + another->name + "或更好的") + "，";
}

static void addTo(std::string& dear, const std::string& one) {
    if (!one.empty()) dear += (dear.empty() ? "" : "、") + one;
}

Asking givingAway(const std::vector<OwnSlot>& things, FixedText text, const Order& give) {
    std::string dear;
    for (const OwnSlot& asked : things) {
        auto item = asked.find();
        if (!item) return {};
        if (!whyDear(*item).empty()) addTo(dear, withReason(*item));
    }
    return {dear.empty() ? "" : fillIn(text.read(), {dear}), give};
}

void giveAway(const PropsVO& item, FixedText text, const Order& give) {
    MessageAlert({givingAway, std::vector<OwnSlot>{item}, text, give}, {.cancel = true});
}

std::string dearAmong(int32_t cid, int64_t count) {
    auto last = session<ItemDataManager>().lastToGo(cid, count);
    return last && !whyThisOne(*last).empty() ? withReason(*last) : "";
}

static Asking givingKinds(const std::vector<ItemCount>& kinds, const Order& give) {
    constexpr int32_t isGone = 215206;
    std::string dear;
    for (const ItemCount& kind : kinds) addTo(dear, dearAmong(kind.cid, kind.count));
    return {dear.empty() ? "" : language(isGone, dear), give};
}

void giveAway(const std::vector<ItemCount>& kinds, const Order& give) {
    MessageAlert({givingKinds, kinds, give}, {.cancel = true});
}
