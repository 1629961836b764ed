#include "screens/whyDear.h"

#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "screens/hooks.h"

std::string whyDear(const PropsVO& item) {
    if (SequenceUtil::isBodySeq(item.id)) return "正穿在身上";
    if (std::string work = ItemUtil::workOn(item); !work.empty()) return "带有" + work;
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    if (!equip) return "";
    if (ItemUtil::isNeeded(*equip)) return wornAt(equip->part) ? "比身上的更好" : "身上还没有";
    if (Hooks::isGanShouCang(item)) return "收藏还用得着";
    return Hooks::canDaZao(item) ? "打造还用得着" : "";
}

std::string withReason(const PropsVO& item) {
    std::string why = whyDear(item);
    return why.empty() ? item.name : item.name + "（" + why + "）";
}

static void addTo(std::string& dear, const std::string& one) {
    if (!one.empty()) dear += (dear.empty() ? "" : "、") + one;
}

Asking givingAway(const std::vector<OwnSlot>& things, FixedText text, const Order& give) {
    std::string dear;
    std::shared_ptr<PropsVO> dearest;
    for (const OwnSlot& asked : things) {
        auto item = asked.find();
        if (!item) return {};
        if (!dearest || dearest->price < item->price) dearest = item;
        if (!whyDear(*item).empty()) addTo(dear, withReason(*item));
    }
    return {dear.empty() ? "" : fillIn(text.read(), {dear}), give, {things.size(), dearest ? dearest->cid : 0}};
}

void giveAway(const PropsVO& item, FixedText text, const Order& give) {
    MessageAlert({givingAway, std::vector<OwnSlot>{item}, text, give}, {.cancel = true});
}

std::string dearAmong(int32_t cid, int64_t count) {
    auto last = session<ItemDataManager>().lastToGo(cid, count);
    return last && !whyDear(*last).empty() ? withReason(*last) : "";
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
