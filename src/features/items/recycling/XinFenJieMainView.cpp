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

constexpr size_t most = 10;  // at once
struct Parts {
    int32_t first, last;
};
constexpr Parts kinds[] = {{20, 30}, {31, 40}, {41, 50}};

const Value& rowOf(const PropsVO& item) { return table("item")[item.cid]; }

// Takes equipment and other things apart for their materials.
// What can be taken apart, in the order of the bag.
Items getBagList() {
    Items all;
    const auto& store = session<ItemDataManager>();
    for (const auto& item : store.itemarr())
        if (item && rowOf(*item)["fj_item"][0].i() > 0 && !store.isGrey(item->id)) all.push_back(item);
    return all;
}

struct XinFenJieMainView : fenjieUI {
    Items BagArr, seletArr{most};  // of the chosen ones each stays in its slot; empty ones are null
    ListItemPanel& panel =
        grid.add<ListItemPanel>("fenjie", ListItemPanel::Look{.row = 5, .col = 5, .offx = 10, .offy = 10});
    BaseBoxpanel &choice = xuanze.add<BaseBoxpanel>(5, 2, SlotLook{.offx = 14, .offy = 10, .showsEmpty = true}),
                 &yield = huode.add<BaseBoxpanel>(5, 1, SlotLook{.offx = 14, .showsEmpty = true});

    XinFenJieMainView() {
        panel.showTips = panel.showJiantou = false;
        panel.setClickhander(then([this](ListItem* cell) {
            if (cell->data) itemClick(cell->data->id);
        }));
        choice.isShowTips(false);
        choice.setClickhander(then([this](Basebox* slot) {
            if (slot->data()) remove(slot->data()->id);
        }));
        btn_fenlei.labels(language(215378) + ",全部");
        btn_zhiye.labels(language(10072) + "," + language(10073) + "," + language(10074) + ",全部");
        for (ComboBox* filter : {&btn_fenlei, &btn_zhiye}) filter->selectHandler(then([this](int) { show(); }));
        addEvent(Events::dismantleAgreed, &XinFenJieMainView::choose);
        click(but_fr, &XinFenJieMainView::takeAll);
        click(but_fenjie, &XinFenJieMainView::send);
        redrawOn(Events::eqdata_update, &XinFenJieMainView::bagChanged);
        server_.reply(decomposeItems, *this, [this](const Asked<std::vector<SlotCount>>& gone) {
            for (const SlotCount& one : gone.value) remove(usualSlot(one.id.told));
        });
    }
    // The number of the slot whose item is to be taken apart, if there is one.
    void startOver() override {
        seletArr.assign(most, nullptr);
        btn_fenlei.selectedIndex(3);
        btn_zhiye.selectedIndex(3);
    }
    void dataSource(const Value& slot) override {
        bagChanged();
        if (slot.i() > SequenceUtil::sBag) itemClick(slot.i());
    }
    // What was chosen stays chosen, as long as it is there.
    void bagChanged() {
        BagArr = getBagList();
        for (auto& chosen : seletArr) {  // after a lost link all things are new
            int place = placeOf(keyOf(chosen), BagArr);
            chosen = place < 0 ? nullptr : BagArr[static_cast<size_t>(place)];
        }
        show();
    }

    // What would be better for one of his classes stays, also when he is too young for it; and so does what is of a
    // higher level than he wears.
    static bool isbodyFj(const PropsVO& item, Tell tell) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        const auto& classes = session<UserData>().funArr;
        bool isFree = true;
        for (size_t set = 0; equip && set < classes.size(); ++set) {
            if (!ItemUtil::canZhuangBeiJob(*equip, classes[set])) continue;
            auto worn = session<ItemDataManager>().getByserProvse(SequenceUtil::funSeqArr[set] + equip->part);
            bool isHigher = !worn || worn->uselvl < equip->uselvl;
            if (isHigher || ItemUtil::isStronger(*equip, classes[set])) isFree = false;
        }
        if (!isFree && tell) AlertCode(215450);
        return isFree;
    }

    void itemClick(int32_t id) {
        auto item = session<ItemDataManager>().getVobyseq(id);
        if (!item || !has(seletArr, nullptr) || has(seletArr, item) || !isbodyFj(*item, Aloud)) return;
        giveAway(*item, 215206, {Events::dismantleAgreed, id});
    }
    void choose(int32_t id) {
        put(id);
        show();
    }
    void put(int32_t id) {
        auto free = std::ranges::find(seletArr, ItemDataManager::Item());
        if (free != seletArr.end()) *free = session<ItemDataManager>().getVobyseq(id);
    }
    void remove(int32_t id) {
        for (auto& item : seletArr)
            if (item && item->id == id) item = nullptr;
        show();
    }
    void takeAll() {
        for (const ListItem& cell : panel.getDataArr()) {
            auto* item = dynamic_cast<const PropsVO*>(cell.data.get());
            if (item && isbodyFj(*item, Silently) && whyDear(*item).empty()) put(item->id);
        }
        show();
    }

    bool isWanted(const PropsVO& item) const {
        int kind = btn_fenlei.selectedIndex(), job = btn_zhiye.selectedIndex();
        bool isOfKind = kind < 0 || kind > 2 || (item.part >= kinds[kind].first && item.part <= kinds[kind].last);
        return isOfKind && (job < 0 || job > 2 || item.job == job + 1);
    }
    void show() {
        std::vector<Hooks::Item> left;
        for (const auto& item : BagArr)
            if (isWanted(*item) && !has(seletArr, item)) left.push_back(item);
        panel.setData(left);
        choice.setData({seletArr.begin(), seletArr.end()});
        std::vector<std::shared_ptr<DragVO>> materials;
        for (const auto& item : seletArr) {
            if (!item) continue;
            int32_t cid = rowOf(*item)["fj_item"][0].i();
            auto known = std::ranges::find(materials, cid, [](const auto& material) { return material->cid; });
            if (known == materials.end()) {
                known = materials.insert(known, std::make_shared<PropsVO>(cid));
                (*known)->counts = 0;
            }
            (*known)->counts += rowOf(*item)["fj_num"][0].i(1) * item->counts;
        }
        yield.setData({materials.begin(), materials.end()});
    }
    void send() {
        std::vector<SlotCount> slots;
        for (const auto& item : seletArr)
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
    {"XinFenJie.getBagList", getBagList},
    {"XinFenJie.isbooGan", [] { return !getBagList().empty(); }},
    {"XinFenJie.isbodyFj",
     [](std::shared_ptr<const PropsVO> item, Tell tell) { return !item || XinFenJieMainView::isbodyFj(*item, tell); },
     true},
};
const OfferMember choosesPart("setItemVo", [](XinFenJieMainView& view, OwnSlot slot) { view.itemClick(slot.told); });

}  // namespace
