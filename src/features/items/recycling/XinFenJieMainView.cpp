#include "base/Tell.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/events.h"
#include "features/items/recycling/messages.h"
#include "fenjieUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/whyDear.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ListItemPanel.h"
#include "script/Offer.h"
#include "velm/ComboBox.h"

namespace {

using Items = ItemDataManager::Items;

constexpr size_t mostAtOnce = 10;  // how many items the player can dismantle at once
struct Parts {
    int32_t first, last;
};
// The parts of the divine outfit, of the soul equipment and of the equipment of honour, in the order of the filter.
constexpr Parts categories[] = {{20, 30}, {31, 40}, {41, 50}};
constexpr int allItems = 3;  // the last row of both filters

const Value& rowOf(const PropsVO& item) { return table("item")[item.cid]; }

// The items in the bag that can be dismantled.
Items dismantlableItems() {
    Items items;
    const auto& store = session<ItemDataManager>();
    for (const auto& item : store.itemarr()) {
        bool hasMaterial = item && rowOf(*item)["fj_item"][0].i() > 0;
        if (hasMaterial && !store.isGrey(item->id)) items.push_back(item);
    }
    return items;
}

// The page on which the player dismantles items (分解) and gets their materials.
struct XinFenJieMainView : fenjieUI {
    Items bagItems;                 // the items that can be dismantled
    Items chosenItems{mostAtOnce};  // the chosen ones by their slot on the page; null for an empty slot
    ListItemPanel& panel =
        gridBox.add<ListItemPanel>("fenjie", ListItemPanel::Look{.row = 5, .col = 5, .offx = 10, .offy = 10});
    BaseBoxpanel &chosenGrid = chosenBox.add<BaseBoxpanel>(5, 2, SlotLook{.offx = 14, .offy = 10, .showsEmpty = true}),
                 &yieldGrid = yieldBox.add<BaseBoxpanel>(5, 1, SlotLook{.offx = 14, .showsEmpty = true});
    XinFenJieMainView() {
        // A tap on an item in the bag chooses it. A tap on a chosen item puts it back.
        panel.showTips = panel.showJiantou = false;
        panel.setClickhander(then([this](ListItem* cell) {
            if (cell->data) itemClick(cell->data->id);
        }));
        chosenGrid.isShowTips(false);
        chosenGrid.setClickhander(then([this](Basebox* slot) {
            if (slot->data()) remove(slot->data()->id);
        }));
        // The last row of both filters stands for all items (全部).
        constexpr int32_t categoryNames = 215378, warrior = 10072, mage = 10073, taoist = 10074;
        categoryComboBox.labels(language(categoryNames) + ",全部");
        classComboBox.labels(language(warrior) + "," + language(mage) + "," + language(taoist) + ",全部");
        for (ComboBox* filter : {&categoryComboBox, &classComboBox})
            filter->selectHandler(then([this](int) { show(); }));
        addEvent(Events::dismantleAgreed, &XinFenJieMainView::choose);  // the player agrees to give up a valuable item
        click(putAllButton, &XinFenJieMainView::takeAll);
        click(dismantleButton, &XinFenJieMainView::send);
        redrawOn(Events::eqdata_update, &XinFenJieMainView::bagChanged);
        server_.reply(decomposeItems, *this, [this](const Asked<std::vector<SlotCount>>& slots) {
            for (const SlotCount& item : slots.value) remove(usualSlot(item.id.told));
        });
    }
    void startOver() override {
        chosenItems.assign(mostAtOnce, nullptr);
        categoryComboBox.selectedIndex(allItems);
        classComboBox.selectedIndex(allItems);
    }
    // Called when the page is shown. `value` is the slot of an item in the bag, which is chosen at once, or else the
    // number of the tab.
    void dataSource(const Value& value) override {
        bagChanged();
        bool isSlot = value.i() > SequenceUtil::sBag;
        if (isSlot) itemClick(value.i());
    }
    // Lists the items again after a change of the bag. Chosen items stay chosen as long as the player has them. They
    // are found by their keys, because after a reconnection all items are new objects.
    void bagChanged() {
        bagItems = dismantlableItems();
        for (auto& chosen : chosenItems) {
            int index = placeOf(keyOf(chosen), bagItems);
            chosen = index < 0 ? nullptr : bagItems[static_cast<size_t>(index)];
        }
        show();
    }

    // Whether the player may dismantle the item. He may not if it is equipment that is stronger than what one of his
    // classes wears, or that is for a higher level. Then a message tells him so, unless `tell` is Silently.
    static bool mayDismantle(const PropsVO& item, Tell tell) {
        constexpr int32_t isBetterThanWorn = 215450;
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        if (!equip) return true;
        bool isNeeded = false;
        const auto& classes = session<UserData>().funArr;
        for (size_t set = 0; set < classes.size(); ++set) {
            if (!ItemUtil::canZhuangBeiJob(*equip, classes[set])) continue;
            auto worn = session<ItemDataManager>().getByserProvse(SequenceUtil::funSeqArr[set] + equip->part);
            bool isForHigherLevel = !worn || worn->uselvl < equip->uselvl;  // also if he wears nothing there
            if (isForHigherLevel || ItemUtil::isStronger(*equip, classes[set])) isNeeded = true;
        }
        if (isNeeded && tell) AlertCode(isBetterThanWorn);
        return !isNeeded;
    }

    // Chooses the item in a slot of the bag. If it is valuable, the player is asked first.
    void itemClick(int32_t id) {
        constexpr int32_t askToDismantle = 215206;
        auto item = session<ItemDataManager>().getVobyseq(id);
        bool isFull = !has(chosenItems, nullptr);
        if (!item || isFull || has(chosenItems, item)) return;
        if (mayDismantle(*item, Aloud)) giveAway(*item, askToDismantle, {Events::dismantleAgreed, id});
    }
    // Chooses an item without a question.
    void choose(int32_t id) {
        put(id);
        show();
    }
    // Puts an item of the bag into the first free slot of the page. If there is none, nothing happens.
    void put(int32_t id) {
        auto free = std::ranges::find(chosenItems, ItemDataManager::Item());
        if (free != chosenItems.end()) *free = session<ItemDataManager>().getVobyseq(id);
    }
    // Takes an item out of its slot on the page, so that it appears in the list again.
    void remove(int32_t id) {
        for (auto& item : chosenItems)
            if (item && item->id == id) item = nullptr;
        show();
    }
    // Chooses all listed items that the player doesn't need, as long as there are free slots.
    void takeAll() {
        for (const ListItem& cell : panel.getDataArr()) {
            auto* item = dynamic_cast<const PropsVO*>(cell.data.get());
            if (item && mayDismantle(*item, Silently) && whyDear(*item).empty()) put(item->id);
        }
        show();
    }

    // Whether the item belongs to the category and to the class that the player has chosen in the filters.
    bool isListed(const PropsVO& item) const {
        int category = categoryComboBox.selectedIndex(), classRow = classComboBox.selectedIndex();
        bool isAnyCategory = category < 0 || category >= allItems;
        bool isAnyClass = classRow < 0 || classRow >= allItems;
        if (!isAnyClass && item.job != classRow + 1) return false;
        return isAnyCategory || (item.part >= categories[category].first && item.part <= categories[category].last);
    }
    void show() {
        std::vector<Hooks::Item> listed;
        for (const auto& item : bagItems)
            if (isListed(*item) && !has(chosenItems, item)) listed.push_back(item);
        panel.setData(listed);
        chosenGrid.setData({chosenItems.begin(), chosenItems.end()});
        yieldGrid.setData(materialsOfChosen());
    }
    // The materials that the player would get, with one entry for each kind.
    std::vector<Hooks::Item> materialsOfChosen() const {
        std::vector<std::shared_ptr<DragVO>> materials;
        std::map<int32_t, size_t> indexes;  // the index in `materials` for each kind
        for (const auto& item : chosenItems) {
            if (!item) continue;
            int32_t cid = rowOf(*item)["fj_item"][0].i();
            auto [entry, isNew] = indexes.try_emplace(cid, materials.size());
            if (isNew) {
                materials.push_back(std::make_shared<PropsVO>(cid));
                materials.back()->counts = 0;
            }
            int32_t countOfEach = rowOf(*item)["fj_num"][0].i(1);
            materials[entry->second]->counts += countOfEach * item->counts;
        }
        return {materials.begin(), materials.end()};
    }
    void send() {
        std::vector<SlotCount> slots;
        for (const auto& item : chosenItems)
            if (item) slots.push_back({*item, static_cast<int32_t>(item->counts)});
        if (!slots.empty()) server_.con.Send(decomposeItems, slots);
    }

    BaseControl server_;
};

const Registered<XinFenJieMainView> xinFenJieMainView;

// For scripts.
const ScriptCommand dismantleEvent("s_xinfenjiedata", decomposeItems);

const ScriptNews<> dismantled("s_fenjieboogan", {decomposeItems});
const OfferAs partsRules[] = {
    {"XinFenJie.getBagList", dismantlableItems},
    {"XinFenJie.isbooGan", [] { return !dismantlableItems().empty(); }},
    {"XinFenJie.isbodyFj",
     [](std::shared_ptr<const PropsVO> item, Tell tell) {
         return !item || XinFenJieMainView::mayDismantle(*item, tell);
     },
     true},
};
const OfferMember choosesPart("setItemVo", [](XinFenJieMainView& view, OwnSlot slot) { view.itemClick(slot.told); });

}  // namespace
