// The windows inside the tower that the player climbs alone: the panel beside the scene, and the windows after a won
// and a lost fight.
#include "combat/HookDataControl.h"
#include "features/dungeons/mining/GuajiControl.h"
#include "features/dungeons/tower/FloorCleared.h"
#include "features/dungeons/tower/FloorFailed.h"
#include "features/dungeons/tower/FloorPanel.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "screens/panels/UIopenManager.h"
#include "world/entities/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// dataSource() sends s_tongtianxinxi when the panel gets its data. The event s_tongtiantadatas
// then draws the floor from what Tower and MapData hold, and each tongtianbossdied lowers the
// count kept in Tower, until tongtianok sets it to 0.
class TongTianTaTaskView : public FloorPanel {
public:
    TongTianTaTaskView() : FloorPanel(MAP_TONGTIAN) {
        addEvent(Events::s_tongtiantadatas, &TongTianTaTaskView::updatasetDate);
        addEvent(Events::tongtianbossdied, [this] {
            // A death that is reported after the victory must not be counted, or guaiwu in the
            // session would fall to -1.
            if (!isCleared_) count(--session<Tower>().guaiwu);
        });
        addEvent(Events::tongtianok, [this] {
            isCleared_ = true;
            session<Tower>().guaiwu = 0;
            count(0);
        });
    }
    void dataSource(const Value&) override { SendEvent(Events::s_tongtianxinxi); }

private:
    // Shows the floor on which the player is. Above the last floor he fights for the highest one again.
    void updatasetDate() {
        if (!isThere()) return;
        const auto& tower = session<Tower>();
        int32_t floor = session<MapData>().dangguan;
        if (Tower::rowOf(floor).isNull()) floor = tower.maxGuan;
        const Value& row = Tower::rowOf(floor);
        // If the table ends at floor 100 and maxGuan is 100, floor 101 has no row and is replaced
        // by 100. That isn't above maxGuan, so the usual reward is shown and not first_award.
        bool isFirstTime = floor > tower.maxGuan;
        // The panel outlives a floor, so deaths have to be counted again on the next one.
        isCleared_ = false;
        showFloor({std::to_string(floor), row, isFirstTime ? row["first_award"] : row, tower.guaiwu,
                   sumOf(row["monster_num"]), tower.jointime});
        showFloorNumber(floor);
    }
    void leave() override { SendEvent(Events::s_tongtiantuichu); }

    bool isCleared_ = false;
};

class TongTianTaChengGongGuan : public FloorCleared {
public:
    void show() override {
        constexpr int secondsToRead = 8;
        int32_t floor = session<MapData>().dangguan;
        const Value& row = Tower::rowOf(floor);
        bool isFirstTime = floor > session<Tower>().maxGuan;
        bool isLastFloor = Tower::rowOf(floor + 1).isNull();
        // After the last floor `next` stays empty. begin() then hides the button for going on, and
        // the countdown leads out of the tower.
        begin({std::to_string(floor), isFirstTime ? row["first_award"] : row, secondsToRead,
               isLastFloor ? Order() : Order(next, floor), Events::s_tongtiantuichu});
        if (UIopenManager::isOpen("TongTianTa")) SendEvent(Events::s_tongtiangeng);
    }

private:
    static void next(int32_t floor) {
        // This runs from a button or at the end of the countdown. The player may have left the
        // tower by then, and no floor may be requested from another scene.
        if (MapUtil::here() != MAP_TONGTIAN) return;
        SendEvent(Events::s_tongtiannext, floor);
        session<HookDataControl>().startHook();
    }
};

// The order is fixed when the window is made, but leave() looks up the scene only when it runs. So
// the same window also serves Map_WKTTT, which is left through GuajiControl.
struct TongTianTaShiBai : FloorFailed {
    TongTianTaShiBai() : FloorFailed(leave) {}
    static void leave() {
        if (MapUtil::here() == Map_WKTTT) session<GuajiControl>().s_exit();
        else SendEvent(Events::s_tongtiantuichu);
    }
};

const Registered<TongTianTaTaskView> towerPanel;
const Registered<TongTianTaChengGongGuan> towerCleared("TongTianTaChengGuan", BesideTheWorld);
const Registered<TongTianTaShiBai> towerFailed("TongTianTaShiBai", BesideTheWorld);

}  // namespace
