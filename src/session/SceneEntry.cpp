#include "combat/ProduceingView.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "platform/Application.h"
#include "screens/panels/room.h"
#include "screens/TaskDataManager.h"
#include "script/session.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"

namespace {

constexpr int32_t guardOfTheSeal = 800500362;
constexpr int patience = 10;  // seconds

// What ends and begins by itself where the player comes to.
class SceneEntry : public Owner {
public:
    SceneEntry() {
        addEvent(Events::minmapChangeid, [](int32_t scene) {
            session<ProduceingView>().close();
            if (MapUtil::isDuplicate(scene) && !MapUtil::isKuaFu(scene)) App::dialog->closeAll();
        });
        addEvent(Events::changemapmoster, &SceneEntry::entered);
    }

private:
    void entered() {
        int32_t here = MapUtil::here(), before = std::exchange(lastID_, here);
        if (before != here && (MapUtil::isGuaji() || isAtDailyTask()) && !isPassing()) startHook();
        if (before == MAP_FENGMO + 1 && here == MAP_CAMP && !isOnHisWay()) leadToGuard();
        isHooKGua_ = 0;
        clearTimer(&SceneEntry::watch);
        if (MapUtil::isGuaji()) doLoop(1000, &SceneEntry::watch);
    }
    static void leadToGuard() {
        auto route = RouteTarget{.scene = MAP_CAMP, .thing = guardOfTheSeal}.route();
        if (route) SendEvent(Events::player_automove, *route);
    }
    static void startHook() {
        if (!fight().isHook()) fight().startHook();
    }
    static bool isAtDailyTask() {
        const TaskTrackItemVO* task = session<TaskDataManager>().getRichangVo();
        auto route = task && task->tState == TaskTrackItemVO::ACCEPTED ? task->autoRoute() : std::nullopt;
        return route && route->sceneId == MapUtil::here();
    }
    // He is led to somebody, and not only here.
    static bool isPassing() {
        const auto& route = session<PlayerRoute>();
        return route.isDartMove || (route.goal() && (route.goal()->thingId || route.goal()->cell));
    }
    // Where one comes to train, nobody stands about for long, as long as he is heard and looks at nothing else.
    void watch() {
        bool isThere = !Application::inBackground && session<MapData>().sceneReady;
        isHooKGua_ = isThere && avatar().isAtRest() && seesWorld() ? isHooKGua_ + 1 : 0;
        if (isHooKGua_ < patience) return;
        isHooKGua_ = 0;
        if (MapUtil::isDuplicate()) clearTimer(&SceneEntry::watch);
        else startHook();
    }

    int32_t lastID_ = 0;
    int isHooKGua_ = 0;  // seconds
};

const Controller<SceneEntry> sceneEntry;

}  // namespace
