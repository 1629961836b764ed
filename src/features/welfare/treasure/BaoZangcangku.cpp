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

// What draws brought waits here until the player takes it into his bag, or recycles it right away.
struct BaoZangcangku : baozang_cangkuUI {
    ListItemPanel& panel = grid.add<ListItemPanel>(
        "baozang", ListItemPanel::Look{.row = 11, .col = 10, .offx = 10, .offy = 6, .listY = 5.5});

    BaoZangcangku() {
        panel.showTips = false;
        panel.showNeeds = true;
        panel.setClickhander(then([this](ListItem* cell) {
            if (cell->data) Send(fetchTreasure, OwnSlot(*cell->data));
        }));
        btn_liebiao.selectHandler(then(&BaoZangcangku::mark));
        click(but_1, &BaoZangcangku::recycle);
        click(but_kuaijie, [this] { Send(fetchTreasure, OwnSlot(0)); });
        click(btn_zl, [] { SendEvent(Events::s_zhenglibag, container); });
        click(btn_jyd, [this] { Send(takeTreasurePills); });
        redrawOn(Events::baozanglistData, &BaoZangcangku::listSoon);
        addEvent(Events::baozangupdate, &BaoZangcangku::listSoon);
    }
    void dataSource(const Value&) override {
        btn_liebiao.labels(ItemUtil::huishouLabels());
        btn_liebiao.selectedIndex(0);
        SendEvent(Events::s_itemlistbuyseq, container);
        list();
    }

    void listSoon() {
        if (scene()) doOnce(50, &BaoZangcangku::list);
    }
    void list() {
        const auto& items = session<ItemDataManager>().getContainer(container);
        panel.setData({items.begin(), items.end()});
        lab_kj.fillIn(panel.getSize(), items.size());
        mark();
    }
    void mark() {
        int32_t cap = ItemUtil::huishouLvl(btn_liebiao.selectedIndex());  // the first row takes all of them
        for (ListItem& cell : panel.getDataArr()) cell.select = isSurely(cell, cap);
        panel.refresh();
    }
    static bool isSurely(const ListItem& cell, int32_t cap) {
        auto* equip = dynamic_cast<const EquipVO*>(cell.data.get());
        return equip && equip->uselvl <= cap && isUseless(*equip);
    }
    void recycle() {
        std::vector<std::shared_ptr<EquipVO>> chosen;
        for (const ListItem& cell : panel.getDataArr())
            if (cell.select && cell.data)
                chosen.push_back(std::const_pointer_cast<EquipVO>(std::static_pointer_cast<const EquipVO>(cell.data)));
        if (chosen.empty()) return AlertCode(215400);
        SendEvent(Events::recover_equ, chosen, 0);
        SendEvent(Events::s_itemlistbuyseq, container);
    }
};

const Registered<BaoZangcangku> baoZangcangku;

// For scripts.
const ScriptCommand takeFoundEvent("s_getChoujiangPro", fetchTreasure);  // 0 for all
const ScriptCommand takePillsEvent("USE_ALL_JINGYANDAN", takeTreasurePills);

}  // namespace
