// The windows inside the demon tower: the panel beside the scene, and the windows after a won and a lost fight.
#include "combat/HookDataControl.h"
#include "features/dungeons/abroad/events.h"
#include "features/dungeons/abroad/KuaFuTongTianControl.h"
#include "features/dungeons/tower/FloorCleared.h"
#include "features/dungeons/tower/FloorFailed.h"
#include "features/dungeons/tower/FloorPanel.h"
#include "gamedata/Scenes.h"
#include "world/map/MapUtil.h"

namespace {

// The panel and the victory window both read the progress held by the session's
// KuaFuTongTianControl and keep no copy of it. The panel requests it when it is given its data and
// draws it on an event. The victory window leads to the next floor or out of the tower.
class KuaTongTianTaskView : public FloorPanel {
public:
    KuaTongTianTaskView() : FloorPanel(MAP_KFTONGTIAN, "renwuyindao_kfttt") {
        demonTower();
        addEvent(Events::send_tongtianta_taskinfo, &KuaTongTianTaskView::showState);
        // The shared state is reset along with the display, so a later showState() doesn't bring
        // the old number back.
        addEvent(Events::send_kuatong_tongguan, [this] {
            demonTower().tongGuan.guaiwu = 0;
            count(0);
        });
    }
    void dataSource(const Value&) override { SendEvent(Events::send_kuafutongtian_info); }

private:
    void showState() {
        if (!isThere()) return;
        const TowerState& state = demonTower().tongGuan;
        // With 60 floors in the table, a dangguan of 61 shows floor 60. There is no lower limit
        // here, so a floor without a row ends at the null check.
        int32_t floor = std::min(state.dangguan, KuaFuTongTianControl::maxGuan());
        const Value& row = KuaFuTongTianControl::row(floor);
        if (row.isNull()) return;
        showFloor({std::to_string(floor), row, row, state.guaiwu, sumOf(row["monster_num"]), state.jointime});
        showFloorNumber(floor);
    }
    void leave() override { SendEvent(Events::send_kuafutongtian_Exit); }
};

class KuafuTongChengGong : public FloorCleared {
public:
    KuafuTongChengGong() : FloorCleared("kuafuttt_guoguan") {}
    void show() override {
        constexpr int secondsToRead = 8;
        const TowerState& state = demonTower().tongGuan;
        int32_t floor = state.dangguan;
        const Value& row = KuaFuTongTianControl::row(floor);
        // Floor 8 with a maxGuan of 7 gives first_award; with a maxGuan of 8 it gives the ordinary
        // reward.
        bool isFirstTime = floor > state.maxGuan;
        bool isLastFloor = floor >= KuaFuTongTianControl::maxGuan();
        // The last floor has no successor, so its order stays empty.
        begin({std::to_string(floor), isFirstTime ? row["first_award"] : row, secondsToRead,
               isLastFloor ? Order() : Order(next, floor), Events::send_kuafutongtian_Exit});
    }

private:
    static void next(int32_t floor) {
        // The player may have left the tower's scene before this order runs.
        if (MapUtil::here() != MAP_KFTONGTIAN) return;
        SendEvent(Events::send_kuafutongtian_next, floor);
        session<HookDataControl>().startHook();
    }
};

struct KuafuTongShiBai : FloorFailed {
    KuafuTongShiBai() : FloorFailed(Events::send_kuafutongtian_Exit, "kuafuttt_shibai") {}
};

const Registered<KuaTongTianTaskView> panel;
const Registered<KuafuTongChengGong> cleared("kuafutongchenggong", BesideTheWorld);
const Registered<KuafuTongShiBai> failed("kuafutongshibai", BesideTheWorld);

}  // namespace
