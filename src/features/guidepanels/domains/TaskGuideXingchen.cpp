#include "base/random.h"
#include "features/guidepanels/domains/events.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/SceneHours.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"
#include "renwuyindao_xingchenUI.h"
#include "screens/Column.h"
#include "screens/panels/Here.h"
#include "screens/Watcher.h"
#include "session/hud/PaoDianTishiView.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

// On some cells a resting player gets more experience and prestige. spots() returns these cells, sorted into the kinds
// 1 to 3. `factors` has the multiplier of the reward for each kind. All other cells are of kind 0.
const Value& spots() { return table("activity_xcxl")[MAP_XINGCHEN]["range_pos"]; }
constexpr int factors[] = {1, 2, 4, 8};

// The panel at the left edge of the screen in the sea of stars (星辰), where players get experience and prestige while
// they rest. It shows what the player has got, and leads him to better spots.
class TaskGuideXingchen : public renwuyindao_xingchenUI {
public:
    // Shows what the player gets while he rests here, and connects the menu that leads him to better spots.
    TaskGuideXingchen() {
        constexpr int32_t activity = 10, namesOfSpots = 215443;
        // The time that the sea of stars stays open. The label is empty when it is closed.
        follow(*this, [] { return openLeft(table("activity")[activity]["open_time"]); }).tell([this](int32_t seconds) {
            if (seconds) timeLabel.fillIn(DateUtil::getPeriodTimes(seconds));
            else timeLabel.text("");
        });
        // Shows by how much the reward is multiplied on the cell where the player stands.
        follow(*this, presentFactor).tell([this](int factor) { factorLabel.fillIn(factor); });
        // The menu with the kinds of spots, to which the player can be led.
        keepClearOf(spotMenu);
        spotMenu.fillFrom(namesOfSpots);
        spotMenu.choose(then(&TaskGuideXingchen::gotoPoint));
        click(spotsButton, [this] { spotMenu.turn(); });
        click(leaveButton, [] { SendEvent(Events::bigactivity_exit); });
        // The player has got experience or prestige.
        addEvent(Events::XINGCHENXILIPAODIAN_EXP, &TaskGuideXingchen::updateExp);
        addEvent(Events::XINGCHENXILIPAODIAN_PRESTIGE, &TaskGuideXingchen::updatePrestige);
    }
    void dataSource(const Value&) override {
        showIf(false, spotMenu);
        updateExp(0);
        updatePrestige(0);
    }

private:
    static int presentFactor() { return factors[Spots::kindAt(spots(), session<MapData>().currPoint)]; }
    // `gain` is what the player has got just now. The second label shows the sum since he has come, which the field
    // `isMobai` keeps.
    void updateExp(int64_t gain) {
        gainedExperience.fillIn(gain);
        totalExperience.fillIn(*session<PaoDianTishiView>().isMobai);
    }
    void updatePrestige(int32_t gain) {
        *prestige_ += gain;
        gainedPrestige.fillIn(gain);
        totalPrestige.fillIn(*prestige_);
    }
    // `kind` is the index of the chosen line in the menu, beginning with 0. In the table the kinds of spots begin with
    // 1.
    void gotoPoint(int kind) {
        showIf(false, spotMenu);
        auto spot = Spots::pick(spots()[kind + 1], chance());
        if (spot) SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MapUtil::here(), .cell = spot});
    }

    Here<int32_t> prestige_;  // the sum since the player has come
};

const Registered<TaskGuideXingchen> taskGuideXingchen;

}  // namespace
