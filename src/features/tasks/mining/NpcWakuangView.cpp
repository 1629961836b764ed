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

constexpr int32_t ore = 14;

ItemDataManager::Items oresInBag() {
    auto ores = session<ItemDataManager>().itemarr();
    drop(ores, [](const ItemDataManager::Item& item) {
        return !item || item->type != ore || !item->item_copper || ItemUses::isBottle(item->cid);
    });
    return ores;
}

// Ore is sold as equipment is recycled.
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

// Beside the world while the player digs: how long he has been at it, and what it has brought.
class NpcWakuangView : public hd_wakuangUI {
public:
    NpcWakuangView() {
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 200, 190});
        click(btn_sell, [this] { TaskUtil::exeStr(btn_sell.name); });
        click(yijian, [] { SendEvent(Events::s_wakuangsell); });
        redrawOn({Events::fubenfubendata, Events::r_wakuangsell}, &NpcWakuangView::bagNew);
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t now) {
            time.text(DateUtil::getPeriodTimes(now - began_));
        });
    }
    // Windows cover it, and only the end of the digging takes it away. What it brings is told above it.
    void show() override {
        if (!isPopup()) began_ = GlobalConfig::serverSeconds();  // a rich vein is dug again at once
        App::getBottom().addChildAt(self(), 0);
        bagNew();
        SendEvent(Events::s_wakuangcishu, 0);
    }
    void bagNew() {
        int64_t pieces = 0, worth = 0;
        for (const auto& item : oresInBag()) {
            pieces += item->counts;
            worth += item->counts * int64_t{item->item_copper};
        }
        const auto& store = session<ItemDataManager>();
        kuang_4.text(std::to_string(pieces));
        money.text(std::to_string(worth));
        bag.text(std::to_string(store.bagMaxLen() - store.userItemNum()));
    }

private:
    int32_t began_ = 0;
};

const Registered<NpcWakuangView> npcWakuangView("wakuang", BesideTheWorld);
const Controller<NpcWakuangControl> oreControl;

}  // namespace
