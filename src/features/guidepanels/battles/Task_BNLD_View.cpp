#include "base/random.h"
#include "features/guidepanels/battles/PointsGuide.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"
#include "renwuyindao_birnalluandouUI.h"

namespace {

// The panel at the left edge of the screen during the brawl on the island (孤岛乱斗). A menu leads the player to spots
// where he gets more points.
class Task_BNLD_View : public PointsGuide<renwuyindao_birnalluandouUI> {
public:
    Task_BNLD_View() {
        constexpr int32_t namesOfSpots = 215444;
        spotMenu.fillFrom(namesOfSpots);
        spotMenu.choose(then(&Task_BNLD_View::gotoSpot));
        click(spotsButton, [this] { spotMenu.turn(); });
    }
    void dataSource(const Value&) override { showIf(false, spotMenu); }

private:
    // `kind` is the index of the chosen line in the menu, beginning with 0. In the table the kinds of spots begin with
    // 1.
    void gotoSpot(int kind) {
        showIf(false, spotMenu);
        auto spot = Spots::pick(table("battle")[MAP_BRAWL]["auto_pos"][kind + 1], chance());
        if (spot) SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MapUtil::here(), .cell = spot});
    }
};

const Registered<Task_BNLD_View> task_BNLD_View;

}  // namespace
