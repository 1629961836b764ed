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

constexpr int32_t deputy = 1;
constexpr int32_t handsOver = 215206;

const Value& rowOf(const DragVO& item) { return table("item")[item.cid]; }
bool isStoreOpen() {
    auto& store = session<ItemDataManager>();
    return store.hanghuicangku || store.jiaoyi || store.cangku;
}

void putIn(const Hooks::Item& item, int32_t count) {
    auto& store = session<ItemDataManager>();
    OwnSlot some = OwnSlot(*item).of(count);
    if (store.hanghuicangku) giveAway(static_cast<const PropsVO&>(*item), handsOver, {Events::s_juanxian, some, count});
    else if (store.jiaoyi) SendEvent(Events::addTradingItem, some, count);
    else if (store.cangku) SendEvent(Events::depositItem, some, count);
}

void takeOut(const Hooks::Item& item, int32_t count) {
    auto& store = session<ItemDataManager>();
    if (SequenceUtil::Check(item->id, SequenceUtil::furnace)) return SendEvent(Events::ronglianjian, item->id, count);
    if (store.hanghuicangku) SendEvent(Events::s_tiqucangku, *item, count);
    else if (store.jiaoyi) SendEvent(Events::deleteTradingItem, item->id);
    else if (store.cangku) SendEvent(Events::takeItem, *item, count);
}

void takeOff(const Hooks::Item& item, int32_t) {
    const auto& props = static_cast<const PropsVO&>(*item);
    if (EqConst::isMajuType(props.type)) SendEvent(Events::s_zhuangbeimaju, props.cid, 1);
    else if (SequenceUtil::GetType(props.id) == SequenceUtil::nyBody)
        SendEvent(Events::s_deletnyequip, props.id - SequenceUtil::nyBody);
    else SendEvent(Events::s_deletequip, props.part, props.id);
}

// All that lies there goes.
void discard(const Hooks::Item& item, FixedText text) {
    auto discarding = [](const OwnSlot& asked, FixedText text) -> Asking {
        auto item = asked.find();
        if (!item) return {};
        bool isOfGuild = SequenceUtil::Check(item->id, SequenceUtil::shcCangku);
        Order drop{Events::s_diuqi, asked};
        Order destroy{Events::s_cuihuicangku, item->id, static_cast<int32_t>(item->counts)};
        return {fillIn(text.read(), {withReason(*item, item->counts)}), isOfGuild ? destroy : drop};
    };
    MessageAlert({discarding, OwnSlot(*item), text}, {.cancel = true});
}

void splitAsked(const Hooks::Item& item, int32_t) {
    auto& dialog = session<MobileSplitView>();
    dialog.setMaxNum(static_cast<int>(item->counts) - 1);
    auto split = [](const OwnSlot& asked, int32_t count) {
        if (asked.find()) SendEvent(Events::s_chaifen, SlotCount{asked, count});
    };
    dialog.showData(item, {split, OwnSlot(*item)});
}

template <int tab> void openWith(const char* panel, const Hooks::Item& item) {
    UIopenManager::Open({.type = panel, .index = tab, .action = MenuParams::OPEN, .tag = ItemTag{item}});
}

struct Row {
    const char* label;
    void (*run)(const Hooks::Item& item, int32_t count);
};
const Row rows[] = {
    {"使用", [](const Hooks::Item& item, int32_t) { Hooks::usePros(item); }},
    {"装备", [](const Hooks::Item& item, int32_t) { Hooks::usePros(item); }},
    {"卸下", takeOff},
    {"存入", putIn},
    {"取出", takeOut},
    {"拆分", splitAsked},
    {"摧毁", [](const Hooks::Item& item, int32_t) { discard(item, 100522); }},
    {"丢弃", [](const Hooks::Item& item, int32_t) { discard(item, "确定要丢弃{0}吗？"); }},
    {"上架", [](const Hooks::Item& item, int32_t) { openWith<1>("paimaihang", item); }},
    {"添加", [](const Hooks::Item& item, int32_t count) { SendEvent(Events::ronglianadd, item->id, count); }},
    {"分解", [](const Hooks::Item& item, int32_t) { openWith<5>("beibao", item); }},
};

// For scripts: which store is open.
const Offer<&ItemDataManager::cangku, &ItemDataManager::hanghuicangku, &ItemDataManager::jiaoyi> stores("TipsButView");
template <auto flag> void open(bool on) { session<ItemDataManager>().*flag = on; }
const OfferAs opensStore[] = {
    {"TipsButView.cangku=", open<&ItemDataManager::cangku>},
    {"TipsButView.hanghuicangku=", open<&ItemDataManager::hanghuicangku>},
    {"TipsButView.jiaoyi=", open<&ItemDataManager::jiaoyi>},
};

}  // namespace

bool TipsButView::isInBag(const DragVO& item) { return SequenceUtil::Check(item.id, SequenceUtil::sBag); }
bool TipsButView::isWorn(const DragVO& item) { return SequenceUtil::Check(item.id, SequenceUtil::sBody); }

std::vector<TipsButView::Action> TipsButView::actions(const Hooks::Item& item, Action use) {
    const Value& row = rowOf(*item);
    bool isEquipment = dynamic_cast<const EquipVO*>(item.get());
    if (SequenceUtil::Check(item->id, SequenceUtil::YuanBag)) return {use};
    if (SequenceUtil::Check(item->id, SequenceUtil::furnaceBag)) return {Smelt};
    if (SequenceUtil::Check(item->id, SequenceUtil::furnace)) return {Take};
    if (!isInBag(*item)) {
        auto* props = dynamic_cast<const PropsVO*>(item.get());
        bool isOff = isWorn(*item) && props &&
                     (isEquipment ? EqConst::canXieXia(props->part) : EqConst::isMajuType(props->type));
        if (isOff) return {TakeOff};
        if (isWorn(*item) && dynamic_cast<const GemVO*>(item.get())) return {Use};
        if (isWorn(*item) || !item->id) return {};
        std::vector<Action> actions;
        bool isPartners = SequenceUtil::Check(item->id, SequenceUtil::sOtherTrading);
        if (isStoreOpen() && !isPartners) actions.push_back(Take);
        bool isOfGuild = SequenceUtil::Check(item->id, SequenceUtil::shcCangku);
        if (isOfGuild && myself().familyState <= deputy && row.b("destroy")) actions.push_back(Destroy);
        return actions;
    }
    auto* equip = dynamic_cast<const EquipVO*>(item.get());
    bool isAtHome = myself().sceneId != Map_SangShi;  // the siege lends him a bag: nothing in it is sold or taken apart
    bool isUsable = !equip || EqConst::canXieXia(equip->part);
    if (isStoreOpen()) return isUsable ? std::vector{Put} : std::vector<Action>();  // nothing else lies beside that
    std::vector<Action> actions;
    if (isUsable) actions.push_back(use);
    if (isAtHome && isEquipment && row["fj_item"].size()) actions.push_back(Dismantle);
    if (item->counts > 1) actions.push_back(Split);
    bool isThing = !isEquipment && !dynamic_cast<const GemVO*>(item.get());
    if (isAtHome && isThing && !item->bind && row["price"][0].i()) actions.push_back(Sell);
    else if (isEquipment || row.b("destroy")) actions.push_back(item->bind ? Destroy : Drop);
    return actions;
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
    if (action != Take || !store.hanghuicangku || SequenceUtil::Check(item->id, SequenceUtil::furnace)) return false;
    bool isTooDear = rowOf(*item).d("buy_exp") * count > session<UserData>().hcData.gongxian;
    if (isTooDear) alertLanguage(Texts::tooFewPoints);
    return isTooDear || store.isBagfallAndMessage();
}
void TipsButView::act(Action action, const Hooks::Item& item, int32_t count) { rows[action].run(item, count); }
