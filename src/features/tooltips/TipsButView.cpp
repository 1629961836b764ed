#include "features/tooltips/TipsButView.h"

#include "features/companions/mounts/events.h"
#include "features/forge/ronglian/events.h"
#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/mall/trade/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "screens/screen.h"
#include "screens/widgets/MobileSplitView.h"

namespace {

constexpr const char *put = "存入", *take = "取出", *split_ = "拆分", *sell = "上架", *destroy = "摧毁",
                     *drop_ = "丢弃", *insure = "投保", *smelt = "添加";

constexpr int32_t deputy = 1;

const Value& rowOf(const DragVO& item) { return table("item")[item.cid]; }
bool canInsure(const DragVO& item) { return !item.bind && !table("equip_baohu")[item.cid].isNull(); }
bool isStoreOpen() {
    auto& store = session<ItemDataManager>();
    return store.hanghuicangku || store.jiaoyi || store.cangku;
}

// Questions are about the item of the last tip.
struct TipQuestion : Owner {
    Hooks::Item item;

    void drop() { SendEvent(Events::s_diuqi, item->id); }
    void destroyStored() { SendEvent(Events::s_cuihuicangku, item->id, static_cast<int32_t>(item->counts)); }
    void split(int count) {
        auto part = std::make_shared<PropsVO>(item->cid, item->id);
        part->counts = count;
        SendEvent(Events::s_chaifen, part);
    }
};
TipQuestion& ask(const Hooks::Item& item) {
    auto& question = session<TipQuestion>();
    question.item = item;
    return question;
}

void putIn(const Hooks::Item& item, int32_t count) {
    auto& store = session<ItemDataManager>();
    if (store.hanghuicangku) SendEvent(Events::s_juanxian, item->id, count);
    else if (store.jiaoyi) SendEvent(Events::addTradingItem, item->id, count);
    else if (store.cangku) SendEvent(Events::depositItem, item->id, count);
}

void takeOut(const Hooks::Item& item, int32_t count) {
    auto& store = session<ItemDataManager>();
    if (SequenceUtil::Check(item->id, SequenceUtil::furnace)) return SendEvent(Events::ronglianjian, item->id, count);
    if (store.hanghuicangku) {
        if (rowOf(*item).i("buy_exp") > session<UserData>().hcData.gongxian) return alertLanguage(-2638);
        if (!store.isBagfallAndMessage()) SendEvent(Events::s_tiqucangku, item->id, count);
    } else if (store.jiaoyi) SendEvent(Events::deleteTradingItem, item->id);
    else if (store.cangku) SendEvent(Events::takeItem, item->id, count);
}

void takeOff(const Hooks::Item& item, int32_t) {
    auto* equip = dynamic_cast<const EquipVO*>(item.get());
    if (equip) SendEvent(Events::s_deletequip, equip->part, equip->id);
    else SendEvent(Events::s_zhuangbeimaju, Value(item->cid).i(), 1);
}

void destroyAsked(const Hooks::Item& item, int32_t) {
    auto& question = ask(item);
    auto* props = dynamic_cast<const PropsVO*>(item.get());
    bool isGuilds = item->id >= SequenceUtil::shcCangku;
    MessageAlert(language(isGuilds ? 100528 : 100522, props ? props->name : ""),
                 isGuilds ? question.then(&TipQuestion::destroyStored) : question.then(&TipQuestion::drop),
                 {.cancel = true});
}

void splitAsked(const Hooks::Item& item, int32_t) {
    auto& dialog = session<MobileSplitView>();
    dialog.setMaxNum(static_cast<int>(item->counts) - 1);
    dialog.showData(item, ask(item).then(&TipQuestion::split));
}

template <int tab> void openWith(const char* panel, const Hooks::Item& item) {
    UIopenManager::Open({.type = panel, .index = tab, .action = MenuParams::OPEN, .tag = item});
}

struct Action {
    const char* label;
    void (*run)(const Hooks::Item& item, int32_t count);
};
const Action all[] = {
    {"使用", [](const Hooks::Item& item, int32_t) { Hooks::usePros(item); }},
    {"装备", [](const Hooks::Item& item, int32_t) { Hooks::usePros(item); }},
    {"卸下", takeOff},
    {put, putIn},
    {take, takeOut},
    {split_, splitAsked},
    {destroy, destroyAsked},
    {drop_, [](const Hooks::Item& item, int32_t) { SendEvent(Events::s_diuqi, item->id); }},
    {sell, [](const Hooks::Item& item, int32_t) { openWith<1>(MenuParams::Paimai, item); }},
    {smelt, [](const Hooks::Item& item, int32_t count) { SendEvent(Events::ronglianadd, item->id, count); }},
    {insure, [](const Hooks::Item& item, int32_t) { Hooks::insure(item); }},
    {"分解", [](const Hooks::Item& item, int32_t) { openWith<5>(MenuParams::Bag, item); }},
};

}  // namespace

bool TipsButView::isInBag(const DragVO& item) { return SequenceUtil::Check(item.id, SequenceUtil::sBag); }
bool TipsButView::isWorn(const DragVO& item) { return SequenceUtil::Check(item.id, SequenceUtil::sBody); }

std::vector<std::string> TipsButView::actions(const Hooks::Item& item, const std::string& use) {
    const Value& row = rowOf(*item);
    bool isEquipment = dynamic_cast<const EquipVO*>(item.get());
    if (SequenceUtil::Check(item->id, SequenceUtil::YuanBag)) return {use};
    if (SequenceUtil::Check(item->id, SequenceUtil::furnaceBag)) return {smelt};
    if (SequenceUtil::Check(item->id, SequenceUtil::furnace)) return {take};
    if (!isInBag(*item)) {
        auto* props = dynamic_cast<const PropsVO*>(item.get());
        bool isOff = isWorn(*item) && props &&
                     (isEquipment ? EqConst::canXieXia(props->part) : EqConst::isMajuType(props->type));
        if (isOff && canInsure(*item)) return {"卸下", insure};
        if (isOff) return {"卸下"};
        if (isWorn(*item) || !item->id) return {};
        std::vector<std::string> labels;
        if (isStoreOpen()) labels.push_back(take);
        bool isOfGuild = SequenceUtil::Check(item->id, SequenceUtil::shcCangku);
        if (isOfGuild && myself().familyState <= deputy && row.b("destroy")) labels.push_back(destroy);
        return labels;
    }
    auto* equip = dynamic_cast<const EquipVO*>(item.get());
    std::vector<std::string> labels;
    if (!equip || EqConst::canXieXia(equip->part)) labels.push_back(isStoreOpen() ? put : use);
    if (!isStoreOpen() && isEquipment && row["fj_item"].size()) labels.push_back("分解");
    else if (canInsure(*item)) labels.push_back(insure);
    if (!isStoreOpen() && item->counts > 1) labels.push_back(split_);
    bool isForSale = !item->bind && row["price"].size() && findPanel(MenuParams::Paimai);
    if (isForSale && !isEquipment) labels.push_back(sell);
    else if (isEquipment || row.b("destroy")) labels.push_back(item->bind ? destroy : drop_);
    return labels;
}

bool TipsButView::asksCount(const std::string& action) { return action == put || action == take || action == smelt; }

void TipsButView::act(const std::string& action, const Hooks::Item& item, int32_t count) {
    auto wanted = std::ranges::find_if(all, [&](const Action& known) { return action == known.label; });
    if (wanted != std::end(all)) wanted->run(item, count);
}
