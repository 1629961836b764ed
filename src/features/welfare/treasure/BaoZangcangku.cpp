/*
 * Shows the treasure hunt's warehouse and turns the player's taps into requests to the server. The
 * cells come from the container in ItemDataManager, and list() copies them into the panel and then
 * lets mark() select equipment by the chosen level. That selection lives in the cells and is what
 * recycle() later reads, so the marks must be renewed whenever the cells are replaced. Taking
 * items or pills only sends a request; the page changes when an update event brings it back to
 * list().
 */
#include "baozang_cangkuUI.h"
#include "features/items/recycling/events.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/OwnSlot.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/whyDear.h"
#include "screens/widgets/ListItemPanel.h"
#include "world/player/events.h"

namespace {

constexpr int32_t container = SequenceUtil::sbaozang;

// The page with the warehouse of the treasure hunt. Drawn items lie there until the player takes them into his bag or
// recycles them.
struct BaoZangcangku : baozang_cangkuUI {
    ListItemPanel& panel = itemsBox.add<ListItemPanel>(
        "baozang", ListItemPanel::Look{.row = 11, .col = 10, .offx = 10, .offy = 6, .listY = 5.5});

    BaoZangcangku() {
        panel.showTips = false;
        panel.showNeeds = true;
        // An empty cell has no data, so a tap on it sends nothing.
        panel.setClickhander(then([this](ListItem* cell) {
            if (cell->data) Send(fetchTreasure, OwnSlot(*cell->data));
        }));
        levelComboBox.selectHandler(then(&BaoZangcangku::mark));
        click(recycleButton, &BaoZangcangku::recycle);
        // Slot 0 stands for the whole warehouse here, not for a single item.
        click(takeAllButton, [this] { Send(fetchTreasure, OwnSlot(0)); });
        click(sortButton, [] { SendEvent(Events::s_zhenglibag, container); });
        click(usePillsButton, [this] { Send(takeTreasurePills); });
        redrawOn(Events::baozanglistData, &BaoZangcangku::listSoon);
        addEvent(Events::baozangupdate, &BaoZangcangku::listSoon);
    }
    void dataSource(const Value&) override {
        levelComboBox.labels(ItemUtil::huishouLabels());
        // The level must be chosen before list() runs, because mark() reads the selected index.
        levelComboBox.selectedIndex(0);
        SendEvent(Events::s_itemlistbuyseq, container);
        list();
    }

    // Off the stage nothing is redrawn; dataSource() builds the list anew.
    void listSoon() {
        if (scene()) doOnce(50, &BaoZangcangku::list);
    }
    void list() {
        const auto& items = session<ItemDataManager>().getContainer(container);
        panel.setData({items.begin(), items.end()});
        capacityLabel.fillIn(panel.getSize(), items.size());
        mark();
    }
    // Marks the equipment that the player doesn't need, up to the level that he has chosen.
    void mark() {
        int32_t highestLevel = ItemUtil::huishouLvl(levelComboBox.selectedIndex());
        // Every cell is set again, so marks from an earlier level or list don't survive.
        for (ListItem& cell : panel.getDataArr()) cell.select = isUselessEquipment(cell, highestLevel);
        panel.refresh();
    }
    // The cast gives null for empty cells and for items that aren't equipment. The limit is
    // inclusive: with a highest level of 60, a useless piece of level 60 is marked and one of
    // level 61 isn't.
    static bool isUselessEquipment(const ListItem& cell, int32_t highestLevel) {
        auto* equip = dynamic_cast<const EquipVO*>(cell.data.get());
        return equip && equip->uselvl <= highestLevel && isUseless(*equip);
    }
    // Recycles the marked pieces.
    void recycle() {
        constexpr int32_t nothingMarkedText = 215400;
        std::vector<std::shared_ptr<EquipVO>> marked;
        for (const ListItem& cell : panel.getDataArr()) {
            if (!cell.select || !cell.data) continue;
            // The static cast isn't checked, so selecting anything but equipment elsewhere would
            // break it.
            auto equip = std::static_pointer_cast<const EquipVO>(cell.data);  // mark() selects only equipment
            marked.push_back(std::const_pointer_cast<EquipVO>(equip));
        }
        if (marked.empty()) return AlertCode(nothingMarkedText);
        SendEvent(Events::recover_equ, marked, 0);
        // Asks for the container again after the pieces have been handed over.
        SendEvent(Events::s_itemlistbuyseq, container);
    }
};

const Registered<BaoZangcangku> baoZangcangku;

// For scripts.
const ScriptCommand takeFoundEvent("s_getChoujiangPro", fetchTreasure);  // 0 for all
const ScriptCommand takePillsEvent("USE_ALL_JINGYANDAN", takeTreasurePills);

}  // namespace
