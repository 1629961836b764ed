#include "base/random.h"
#include "features/guidepanels/battles/PointsGuide.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"
#include "renwuyindao_birnalluandouUI.h"

namespace {

// Beside the brawl behind masks: who is ahead, and the way to the spots that bring more.
class Task_BNLD_View : public PointsGuide<renwuyindao_birnalluandouUI> {
public:
    Task_BNLD_View() {
        list1.fillFrom(215444);
        list1.choose(then(&Task_BNLD_View::gotoSpot));
        click(but_tuichu1, [this] { list1.turn(); });
    }
    void dataSource(const Value&) override { showIf(false, list1); }

private:
    void gotoSpot(int kind) {
        showIf(false, list1);
        if (auto spot = Spots::pick(table("battle")[MAP_BRAWL]["auto_pos"][kind + 1], chance()))
            SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MapUtil::here(), .cell = spot});
    }
};

const Registered<Task_BNLD_View> task_BNLD_View;

}  // namespace
