#include "config/GlobalConfig.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/messages.h"
#include "features/tasks/mining/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "hd_wakuangUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/App.h"
#include "velm/UILayout.h"

namespace {

constexpr int32_t oreType = 14;  // DragVO::type

// The ores in the bag that can be sold. Bottles have the same type, but they are left out.
ItemDataManager::Items oresInBag() {
    auto ores = session<ItemDataManager>().itemarr();
    drop(ores, [](const ItemDataManager::Item& item) {
        bool isOre = item && item->type == oreType && !ItemUses::isBottle(item->cid);
        return !isOre || !item->item_copper;
    });
    return ores;
}

// Sells all ores, with the command that also recycles equipment.
void sellOres() {
    std::vector<SlotCount> slots;
    for (const auto& item : oresInBag()) slots.push_back({*item, static_cast<int32_t>(item->counts)});
    if (!slots.empty()) Send(recycleItems, slots);
}

struct NpcWakuangControl : BaseControl {
    NpcWakuangControl() {
        addEvent(Events::s_wakuangsell, [] { sellOres(); });
    }
};

// The small panel that is open while the player digs for ore. It shows how long he has been digging, and how many ores
// he has.
class NpcWakuangView : public hd_wakuangUI {
public:
    NpcWakuangView() {
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 200, 190});
        // In the layout the name of this button is an order to open the panel of the forge.
        click(forgeButton, [this] { TaskUtil::exeStr(forgeButton.name); });
        click(sellAllButton, [] { SendEvent(Events::s_wakuangsell); });
        redrawOn({Events::fubenfubendata, Events::r_wakuangsell}, &NpcWakuangView::showOres);
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t now) {
            timeLabel.text(DateUtil::getPeriodTimes(now - diggingSince_));
        });
    }
    // Puts the panel below all windows, because it stays open until the player stops digging.
    void show() override {
        // When the panel is open already, the player goes on digging, and the time isn't reset.
        if (!isPopup()) diggingSince_ = GlobalConfig::serverSeconds();
        App::getBottom().addChildAt(self(), 0);
        showOres();
        SendEvent(Events::s_wakuangcishu, 0);  // only scripts react to this event
    }
    // Shows the number of ores, their price in coins, and the number of free slots in the bag.
    void showOres() {
        int64_t count = 0, worth = 0;
        for (const auto& item : oresInBag()) {
            count += item->counts;
            worth += item->counts * int64_t{item->item_copper};
        }
        const auto& items = session<ItemDataManager>();
        oresLabel.text(std::to_string(count));
        worthLabel.text(std::to_string(worth));
        freeSlotsLabel.text(std::to_string(items.bagMaxLen() - items.userItemNum()));
    }

private:
    int32_t diggingSince_ = 0;  // the server's time in seconds
};

const Registered<NpcWakuangView> npcWakuangView("wakuang", BesideTheWorld);
const Controller<NpcWakuangControl> oreControl;

}  // namespace
