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

// How a container grows with the player's VIP level, or with the level of his privilege.
struct Growth {
    const char* base;    // the field of the table "init" with the number of slots at level 0
    const char* levels;  // the list in the table "VIP" with a row for each level, beginning with level 1
    const char* more;    // the field of such a row with the number of additional slots
    int32_t (*level)();  // the player's present level
    int32_t pictures;  // the picture of a locked cell with "level 1"; the next number is "level 2", see ItemConst::Cell
};
const Growth bagGrowth{"pack_num", "vip_month", "add_pack", [] { return myself().tequanLvl; }, ItemConst::TEQUAN};
const Growth storeGrowth{"storage_num", "vip_item", "cangkugezi", [] { return myself().vip; }, ItemConst::VIP};

// Returns the next level at which the container gets more slots; 0 if there is none.
int32_t nextLevelOf(const Growth& growth) {
    const Value& levels = table("VIP")[growth.levels];
    for (int32_t level = growth.level() + 1; level <= static_cast<int32_t>(levels.size()); ++level)
        if (levels[level - 1].i(growth.more)) return level;
    return 0;
}

// Returns the locked cells that the bag shows below its slots: as many as the player gets at the next level that
// enlarges it. `length` is the present number of slots. In the last row the first two cells show "VIP 3" and "开",
// which means that VIP level 3 unlocks these cells.
std::vector<Hooks::Item> closedCells(const Growth& growth, int32_t length) {
    constexpr int32_t cellsInRow = 5;
    int32_t level = nextLevelOf(growth);
    if (!level) return {};
    int32_t additionalSlots = table("VIP")[growth.levels][level - 1].i(growth.more);
    int32_t nextLength = table("init")[1].i(growth.base) + additionalSlots;
    int32_t count = nextLength - length;
    int32_t startOfLastRow = count - cellsInRow;
    std::vector<Hooks::Item> cells;
    for (int32_t i = 0; i < count; ++i) {
        int32_t picture = ItemConst::LOCK;
        if (i == startOfLastRow) picture = growth.pictures + level - 1;
        if (i == startOfLastRow + 1) picture = ItemConst::KAI;
        cells.push_back(std::make_shared<DragVO>(picture));
    }
    return cells;
}

// The grid with the items of a container. The buttons above it filter them: all, equipment, potions or materials.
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
        int category = filters.index();
        bool isAll = category == 0;  // then the empty slots and the locked ones are shown too
        for (const auto& item : items()) {
            bool isInCategory = item && table("item")[item->cid].i("item_fenlei") == category;
            if (isAll || isInCategory) shown.push_back(item);
        }
        if (isAll) std::ranges::copy(closedCells(growth(), items().size()), std::back_inserter(shown));
        panel.setData(shown);
    }
};

// The warehouse (仓库), which is shown beside the bag.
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

    // As long as it is shown, the tips of items have a button for moving them into the warehouse or out of it.
    void addedToStage() override {
        session<ItemDataManager>().cangku = true;
        SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::sCangKu});
    }
    void removedFromStage() override { session<ItemDataManager>().cangku = false; }
};

// The page with the player's bag. What stands beside the bag depends on the tab of the dialog.
struct BagView : Store<beibaoUI> {
    enum Mode { Worn, Outfit, Warehouse = 3 };
    std::shared_ptr<NpcCangKuView> warehouse;
    // An arrow points at the item that a beginner is to use for his quest. `pointedAt` lies over its cell: the arrow
    // can't be attached to the cell itself, because the list may scroll it away.
    std::shared_ptr<NewbieView> arrow = make<NewbieView>();
    Box& pointedAt = add<Box>();
    RowKey pointedTo;  // the item for which the list has scrolled

    BagView() {
        pointedAt.mouseEnabled = false;
        panel.setScrollHandler(then([this] { arrow->removeFromParent(); }));
        // After a change of the player's quest the arrow may have to point at another item.
        addEvent(Events::taskupdate, [this](const TaskTrackItemVO&) { doFrameOnce(2, &BagView::guide); });
        equipmentView.init(true, "juese", true);  // it shows the player's own equipment
        // A tap on a currency shows where the player gets it.
        for (Image* purse : {&moneyIcon, &ingotsIcon, &pointsIcon})
            click(*purse, [purse] { Prompts::showKuaiJie(purse->name); });
        click(sortButton, [] { SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sBag}); });
        click(useAllButton, [] { useAll.shared().popup(); });
        // The bag, its size or an item in it has changed.
        addEvent({Events::eqdata_update, Events::r_bagListdata, Events::bagitemlenchange}, [this] { refill(); });
        addEvent(Events::player_money_update, [this] { updataMoney(); });
        // The worn equipment has changed: all of it, or one piece was put on or taken off. The cells of the bag mark
        // equipment that is better than the worn one, so these marks are updated.
        addEvent(Events::r_bodyListdata, &BagView::showWorn);
        addEvent(Events::refreshBagEquBiJiaoAdd,
                 [this](const std::shared_ptr<EquipVO>&) { doOnce(100, &BagView::updateMarks); });
        addEvent(Events::refreshBagEquBiJiaoSub, [this](int32_t) { doOnce(100, &BagView::updateMarks); });
    }
    const Items& items() const override { return session<ItemDataManager>().itemarr(); }
    const Growth& growth() const override { return bagGrowth; }

    void refill() override {
        Store::refill();
        doFrameOnce(2, &BagView::guide);
    }
    // Scrolls to the item that the player is to use for his quest, and points at it. It scrolls only once for each
    // item, so that the player can look at other items.
    void guide() {
        bool isAllShown = scene() && !filters.index();
        const ListItem* item = isAllShown ? wantedCell() : nullptr;
        RowKey key = item ? keyOf(item->data) : RowKey();
        if (pointedTo != key) {
            pointedTo = key;
            arrow->removeFromParent();
            if (item) panel.reveal(item->index);
        }
        if (item && !arrow->parent()) doFrameOnce(2, &BagView::point);
    }
    // Puts the arrow on the cell with the wanted item, unless the player has scrolled this cell away.
    void point() {
        const ListItem* item = wantedCell();
        UIBase3D* cell = item ? panel.getCell(item->index) : nullptr;
        if (!cell) return;
        double middle = panel.getCellPoint(item->index)->y + cell->height() / 2;
        bool isVisible = middle > 0 && middle < panel.height();
        if (!isVisible) return;
        UIPoint origin = StageObj::toUI(devicePlace(0, 0)), corner = StageObj::toUI(cell->devicePlace(0, 0));
        pointedAt.setPosition(corner.x - origin.x, corner.y - origin.y);
        pointedAt.setSize(cell->width(), cell->height());
        arrow->showDis(pointedAt, NewbieView::Left);
    }
    // The cell with the item that the player is to use for his quest; null if the list doesn't have it.
    const ListItem* wantedCell() {
        auto& cells = panel.getDataArr();
        auto found = std::ranges::find_if(
            cells, [](const ListItem& cell) { return cell.data && NewbieControl::isWanted(*cell.data); });
        return found == cells.end() ? nullptr : &*found;
    }
    void updateMarks() { panel.refresh(); }
    // Shows the equipment that the player wears with his present class.
    void showWorn() { equipmentView.funIndexChange(static_cast<int>(ItemDataManager::getFunIndex())); }
    void updataMoney() {
        moneyLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(myself().gift)));
        ingotsLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(myself().yb)));
        pointsLabel.text(MoneyUtil::getMoneyShowStr(myself().eqJifen));
    }
    // Called when the page is shown for a tab of the dialog: the bag, the outfit or the warehouse.
    void dataSource(const Value& tab) override {
        bool isWarehouse = tab.i() == Warehouse;
        equipmentView.visible(!isWarehouse);
        warehouseBox.removeAllChild();
        if (isWarehouse) {
            if (!warehouse) warehouse = makeObject<NpcCangKuView>();
            warehouseBox.addChild(warehouse);
            warehouse->filters.setindex(0, true);
        } else showWorn();
        if (tab.i() == Outfit) equipmentView.setPage(User_zb::Divine);
        updataMoney();
        pointedTo = {};  // so that guide() scrolls to the wanted item again
        arrow->removeFromParent();
        filters.setindex(0, true);
    }
};

const Registered<BagView> bagView;

}  // namespace
