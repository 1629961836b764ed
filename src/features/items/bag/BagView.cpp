#include "beibaoUI.h"
#include "cangkuUI.h"
#include "combat/events.h"
#include "features/character/panel/events.h"
#include "features/items/bag/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/events.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "session/hud/events.h"
#include "velm/Dialog.h"
#include "world/player/events.h"

namespace {

const Screen<Dialog> useAll("BagUseAll");

using Items = ItemDataManager::Items;

// What makes a container larger: a row for each level of the VIPs or of the privileges.
struct Growth {
    const char *base, *levels, *more;
    int32_t (*level)();
    int32_t mark;
};
const Growth bagGrowth{"pack_num", "vip_month", "add_pack", [] { return myself().tequanLvl; }, ItemConst::TEQUAN};
const Growth storeGrowth{"storage_num", "vip_item", "cangkugezi", [] { return myself().vip; }, ItemConst::VIP};

// The cells that the next such level opens stand behind the others, with the level's mark among them. The first row is
// for level 1.
std::vector<Hooks::Item> closedCells(const Growth& growth, int32_t length) {
    const Value& levels = table("VIP")[growth.levels];
    int32_t level = growth.level();
    while (level < static_cast<int32_t>(levels.size()) && !levels[level].i(growth.more)) ++level;
    int32_t count = table("init")[1].i(growth.base) + levels[level].i(growth.more) - length;
    std::vector<Hooks::Item> cells;
    for (int32_t i = 0; i < count && !levels[level].isNull(); ++i) {
        int32_t kind = i == count - 5 ? growth.mark + level : i == count - 4 ? ItemConst::KAI : ItemConst::LOCK;
        cells.push_back(std::make_shared<DragVO>(kind));
    }
    return cells;
}

// A container's grid, with filters above it: everything, equipment, potions and materials.
template <class Layout> struct Store : Layout {
    ListItemPanel& panel;
    TabPane& filters;

    Store()
        : panel(this->gridBox.template add<ListItemPanel>(
              "beibao", ListItemPanel::Look{.row = 5, .col = 5, .offx = 10, .offy = 1, .listY = 5.2})),
          filters(this->template add<TabPane>(this->then(&Store::refill), false)) {
        filters.addBtnArr({&this->allButton, &this->equipmentButton, &this->potionsButton, &this->materialsButton});
        filters.setselected(0);
        this->addEvent(Events::refresh_bag, [this] { panel.refresh(); });
    }
    virtual const Items& items() const = 0;
    virtual const Growth& growth() const = 0;

    virtual void refill() {
        std::vector<Hooks::Item> shown;
        int kind = filters.index();
        for (const auto& item : items())
            if (!kind || (item && table("item")[item->cid].i("item_fenlei") == kind)) shown.push_back(item);
        if (!kind) std::ranges::copy(closedCells(growth(), items().size()), std::back_inserter(shown));
        panel.setData(shown);
    }
};

struct NpcCangKuView : Store<cangkuUI> {
    NpcCangKuView() {
        addEvent(Events::setWareHouse, [this](const Items&) { refill(); });
        addEvent(Events::addwarehouse, [this](const ItemUpdateVO&) {
            NewSoundControl::getInstance().playAudio("incangku");
            refill();
        });
        addEvent(Events::SubWareHouseItem, [this](const ItemUpdateVO&) { refill(); });
        click(sortButton, [] { SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sCangKu}); });
    }
    const Items& items() const override { return session<ItemDataManager>().getContainer(SequenceUtil::sCangKu); }
    const Growth& growth() const override { return storeGrowth; }

    void addedToStage() override {
        session<ItemDataManager>().cangku = true;
        SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::sCangKu});
    }
    void removedFromStage() override { session<ItemDataManager>().cangku = false; }
};

struct BagView : Store<beibaoUI> {
    enum Mode { Worn, Outfit, Warehouse = 3 };  // what stands beside the bag: the tab of the dialog
    std::shared_ptr<NpcCangKuView> store;
    std::shared_ptr<NewbieView> arrow = make<NewbieView>();
    Box& pointedAt = add<Box>();  // lies over a cell, which may scroll away
    RowKey pointedTo;

    BagView() {
        pointedAt.mouseEnabled = false;
        panel.setScrollHandler(then([this] { arrow->removeFromParent(); }));
        addEvent(Events::taskupdate, [this](const TaskTrackItemVO&) { doFrameOnce(2, &BagView::guide); });
        equipmentView.init(true, "juese", true);
        for (Image* purse : {&moneyIcon, &ingotsIcon, &pointsIcon})
            click(*purse, [purse] { Prompts::showKuaiJie(purse->name); });
        click(sortButton, [] { SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sBag}); });
        click(useAllButton, [] { useAll.shared().popup(); });
        addEvent({Events::eqdata_update, Events::r_bagListdata, Events::bagitemlenchange}, [this] { refill(); });
        addEvent(Events::player_money_update, [this] { updataMoney(); });
        addEvent(Events::r_bodyListdata, &BagView::showWorn);
        addEvent(Events::refreshBagEquBiJiaoAdd,
                 [this](const std::shared_ptr<EquipVO>&) { doOnce(100, &BagView::compare); });
        addEvent(Events::refreshBagEquBiJiaoSub, [this](int32_t) { doOnce(100, &BagView::compare); });
    }
    const Items& items() const override { return session<ItemDataManager>().itemarr(); }
    const Growth& growth() const override { return bagGrowth; }

    void refill() override {
        Store::refill();
        doFrameOnce(2, &BagView::guide);
    }
    // What it has brought into view once it leaves there: he may look for something else.
    void guide() {
        const ListItem* item = !scene() || filters.index() ? nullptr : wanted();
        RowKey now = item ? keyOf(item->data) : RowKey();
        if (pointedTo != now) {
            pointedTo = now;
            arrow->removeFromParent();
            if (item) panel.reveal(item->index);
        }
        if (item && !arrow->parent()) doFrameOnce(2, &BagView::point);
    }
    void point() {
        const ListItem* item = wanted();
        UIBase3D* cell = item ? panel.getCell(item->index) : nullptr;
        double middle = cell ? panel.getCellPoint(item->index)->y + cell->height() / 2 : 0;
        if (middle <= 0 || middle >= panel.height()) return;  // what lies below the list isn't meant
        UIPoint from = StageObj::toUI(devicePlace(0, 0)), to = StageObj::toUI(cell->devicePlace(0, 0));
        pointedAt.setPosition(to.x - from.x, to.y - from.y);
        pointedAt.setSize(cell->width(), cell->height());
        arrow->showDis(pointedAt, NewbieView::Left);
    }
    const ListItem* wanted() {
        auto& cells = panel.getDataArr();
        auto found = std::ranges::find_if(
            cells, [](const ListItem& cell) { return cell.data && NewbieControl::isWanted(*cell.data); });
        return found == cells.end() ? nullptr : &*found;
    }
    void compare() { panel.refresh(); }
    void showWorn() { equipmentView.funIndexChange(static_cast<int>(ItemDataManager::getFunIndex())); }
    void updataMoney() {
        moneyLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(myself().gift)));
        ingotsLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(myself().yb)));
        pointsLabel.text(MoneyUtil::getMoneyShowStr(myself().eqJifen));
    }
    void dataSource(const Value& tab) override {
        bool isStore = tab.i() == Warehouse;
        equipmentView.visible(!isStore);
        warehouseBox.removeAllChild();
        if (isStore && !store) store = makeObject<NpcCangKuView>();
        if (isStore) {
            warehouseBox.addChild(store);
            store->filters.setindex(0, true);
        } else showWorn();
        if (tab.i() == Outfit) equipmentView.setPage(User_zb::Divine);
        updataMoney();
        pointedTo = {};
        arrow->removeFromParent();
        filters.setindex(0, true);
    }
};

const Registered<BagView> bagView;

}  // namespace
