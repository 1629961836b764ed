#include "features/tooltips/TipsButView.h"

#include "features/companions/mounts/events.h"
#include "features/forge/ronglian/events.h"
#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/events.h"
#include "features/tooltips/MobileSplitView.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/ItemTag.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/whyDear.h"
#include "script/Offer.h"

namespace {

using Action = TipsButView::Action;

const Value& rowOf(const DragVO& item) { return table("item")[item.cid]; }
// Whether a window is open into which the player can move items: the guild's warehouse, a trade or his warehouse.
bool isStoreOpen() {
    auto& store = session<ItemDataManager>();
    return store.hanghuicangku || store.jiaoyi || store.cangku;
}

// Moves an item from the bag into the store that is open: the guild's warehouse, a trade or the player's warehouse.
void putIn(const Hooks::Item& item, int32_t count) {
    constexpr int32_t askToGive = 215206;
    auto& store = session<ItemDataManager>();
    OwnSlot some = OwnSlot(*item).of(count);
    if (store.hanghuicangku) giveAway(static_cast<const PropsVO&>(*item), askToGive, {Events::s_juanxian, some, count});
    else if (store.jiaoyi) SendEvent(Events::addTradingItem, some, count);
    else if (store.cangku) SendEvent(Events::depositItem, some, count);
}

// Takes an item back into the bag: from the furnace, in which the player has put it to smelt it, or from the store that
// is open.
void takeOut(const Hooks::Item& item, int32_t count) {
    auto& store = session<ItemDataManager>();
    if (SequenceUtil::Check(item->id, SequenceUtil::furnace)) return SendEvent(Events::ronglianjian, item->id, count);
    if (store.hanghuicangku) SendEvent(Events::s_tiqucangku, *item, count);
    else if (store.jiaoyi) SendEvent(Events::deleteTradingItem, item->id);
    else if (store.cangku) SendEvent(Events::takeItem, *item, count);
}

// Takes off gear of the mount, equipment of the hero, or equipment of the player.
void takeOff(const Hooks::Item& item, int32_t) {
    constexpr int32_t takesOff = 1;  // 0 would put the gear on
    const auto& props = static_cast<const PropsVO&>(*item);
    if (EqConst::isMajuType(props.type)) SendEvent(Events::s_zhuangbeimaju, props.cid, int32_t{takesOff});
    else if (SequenceUtil::GetType(props.id) == SequenceUtil::nyBody)
        SendEvent(Events::s_deletnyequip, props.id - SequenceUtil::nyBody);
    else SendEvent(Events::s_deletequip, props.part, props.id);
}

// Destroys the whole stack. Before that the player is asked, with `text` as the question.
void discard(const Hooks::Item& item, FixedText text) {
    auto discarding = [](const OwnSlot& slot, FixedText text) -> Asking {
        auto item = slot.find();
        if (!item) return {};
        bool isOfGuild = SequenceUtil::Check(item->id, SequenceUtil::shcCangku);
        Order drop{Events::s_diuqi, slot};
        Order destroy{Events::s_cuihuicangku, item->id, static_cast<int32_t>(item->counts)};
        return {fillIn(text.read(), {withReason(*item, item->counts)}), isOfGuild ? destroy : drop};
    };
    MessageAlert({discarding, OwnSlot(*item), text}, {.cancel = true});
}

// Asks the player how many items he wants to split off.
void splitAsked(const Hooks::Item& item, int32_t) {
    auto& dialog = session<MobileSplitView>();
    dialog.setMaxNum(static_cast<int>(item->counts) - 1);
    auto split = [](const OwnSlot& slot, int32_t count) {
        if (slot.find()) SendEvent(Events::s_chaifen, SlotCount{slot, count});
    };
    dialog.showData(item, {split, OwnSlot(*item)});
}

template <int tab> void openWith(const char* panel, const Hooks::Item& item) {
    UIopenManager::Open({.type = panel, .index = tab, .action = MenuParams::OPEN, .tag = ItemTag{item}});
}

constexpr int32_t askToDestroy = 100522;
struct ActionRow {
    const char* label;
    void (*run)(const Hooks::Item& item, int32_t count);
};
const ActionRow rows[] = {
    // by the values of Action
    {"使用", [](const Hooks::Item& item, int32_t) { Hooks::usePros(item); }},
    {"装备", [](const Hooks::Item& item, int32_t) { Hooks::usePros(item); }},
    {"卸下", takeOff},
    {"存入", putIn},
    {"取出", takeOut},
    {"拆分", splitAsked},
    {"摧毁", [](const Hooks::Item& item, int32_t) { discard(item, askToDestroy); }},
    {"丢弃", [](const Hooks::Item& item, int32_t) { discard(item, "确定要丢弃{0}吗？"); }},
    {"上架", [](const Hooks::Item& item, int32_t) { openWith<1>("paimaihang", item); }},
    {"添加", [](const Hooks::Item& item, int32_t count) { SendEvent(Events::ronglianadd, item->id, count); }},
    {"分解", [](const Hooks::Item& item, int32_t) { openWith<5>("beibao", item); }},
};

// For scripts: which stores are open.
const Offer<&ItemDataManager::cangku, &ItemDataManager::hanghuicangku, &ItemDataManager::jiaoyi> stores("TipsButView");
template <auto flag> void open(bool isOpen) { session<ItemDataManager>().*flag = isOpen; }
const OfferAs opensStore[] = {
    {"TipsButView.cangku=", open<&ItemDataManager::cangku>},
    {"TipsButView.hanghuicangku=", open<&ItemDataManager::hanghuicangku>},
    {"TipsButView.jiaoyi=", open<&ItemDataManager::jiaoyi>},
};
// Returns the actions for an item that the player wears. Equipment can be taken off, and a gem leads to the forge.
std::vector<Action> actionsForWorn(const DragVO& item) {
    auto* props = dynamic_cast<const PropsVO*>(&item);
    bool isEquipment = dynamic_cast<const EquipVO*>(&item) != nullptr;
    bool canTakeOff = props && (isEquipment ? EqConst::canXieXia(props->part) : EqConst::isMajuType(props->type));
    if (canTakeOff) return {TipsButView::TakeOff};
    if (dynamic_cast<const GemVO*>(&item)) return {TipsButView::Use};
    return {};
}
// Returns the actions for an item in the open store. The leaders of a guild can destroy items of its warehouse.
std::vector<Action> actionsInStore(const DragVO& item) {
    constexpr int32_t deputy = 1;
    std::vector<Action> actions;
    bool isPartners = SequenceUtil::Check(item.id, SequenceUtil::sOtherTrading);
    if (isStoreOpen() && !isPartners) actions.push_back(TipsButView::Take);
    bool isOfGuild = SequenceUtil::Check(item.id, SequenceUtil::shcCangku);
    if (isOfGuild && myself().familyState <= deputy && rowOf(item).b("destroy"))
        actions.push_back(TipsButView::Destroy);
    return actions;
}
// Returns the actions for an item in the player's bag. While a store is open, he can only move the item there. `use` is
// the action for using this item: Use or Wear.
std::vector<Action> actionsInBag(const DragVO& item, Action use) {
    const Value& row = rowOf(item);
    auto* equip = dynamic_cast<const EquipVO*>(&item);
    bool isUsable = !equip || EqConst::canXieXia(equip->part);  // some parts can't be taken off or exchanged
    if (isStoreOpen()) return isUsable ? std::vector{TipsButView::Put} : std::vector<Action>();
    std::vector<Action> actions;
    if (isUsable) actions.push_back(use);
    // The items in the zombies' siege are only lent to the player, so he can't sell or dismantle them.
    bool isOwn = myself().sceneId != Map_SangShi;
    if (isOwn && equip && row["fj_item"].size()) actions.push_back(TipsButView::Dismantle);
    if (item.counts > 1) actions.push_back(TipsButView::Split);
    bool isThing = !equip && !dynamic_cast<const GemVO*>(&item);
    bool canSell = isOwn && isThing && !item.bind && row["price"][0].i();
    bool canThrowAway = equip || row.b("destroy");
    if (canSell) actions.push_back(TipsButView::Sell);
    else if (canThrowAway) actions.push_back(item.bind ? TipsButView::Destroy : TipsButView::Drop);
    return actions;
}
}  // namespace

bool TipsButView::isInBag(const DragVO& item) { return SequenceUtil::Check(item.id, SequenceUtil::sBag); }
bool TipsButView::isWorn(const DragVO& item) { return SequenceUtil::Check(item.id, SequenceUtil::sBody); }

std::vector<TipsButView::Action> TipsButView::actions(const Hooks::Item& item, Action use) {
    if (SequenceUtil::Check(item->id, SequenceUtil::YuanBag)) return {use};
    if (SequenceUtil::Check(item->id, SequenceUtil::furnaceBag)) return {Smelt};
    if (SequenceUtil::Check(item->id, SequenceUtil::furnace)) return {Take};
    if (isInBag(*item)) return actionsInBag(*item, use);
    if (isWorn(*item)) return actionsForWorn(*item);
    return item->id ? actionsInStore(*item) : std::vector<Action>();
}

const char* TipsButView::label(Action action) { return rows[action].label; }
bool TipsButView::asksCount(Action action) {
    return action == Put || action == Smelt || (action == Take && !session<ItemDataManager>().jiaoyi);
}
bool TipsButView::refuses(Action action, const Hooks::Item& item, int32_t count) {
    const auto& store = session<ItemDataManager>();
    if (asksCount(action) && count < 1) {
        Alert("不能小于1");
        return true;
    }
    bool isFromGuild = action == Take && store.hanghuicangku && !SequenceUtil::Check(item->id, SequenceUtil::furnace);
    if (!isFromGuild) return false;
    bool isTooExpensive = rowOf(*item).d("buy_exp") * count > session<UserData>().hcData.gongxian;
    if (isTooExpensive) alertLanguage(Texts::tooFewPoints);
    return isTooExpensive || store.isBagfallAndMessage();
}
void TipsButView::act(Action action, const Hooks::Item& item, int32_t count) { rows[action].run(item, count); }
