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

constexpr int32_t guardOfTheSeal = 800500362;  // an NPC
constexpr int longestRest = 10;                // seconds

// Begins and ends what depends on the scene when the player enters one. In scenes that are made for training, and at
// the goal of his daily task, the automatic fight begins.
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
        int32_t here = MapUtil::here(), before = lastID_;
        lastID_ = here;
        bool isForFight = MapUtil::isGuaji() || isAtDailyTask();
        if (before != here && isForFight && !isPassing()) startHook();
        bool comesFromSeal = before == MAP_FENGMO + 1 && here == MAP_CAMP;
        if (comesFromSeal && !isOnHisWay()) leadToGuard();
        restTime_ = 0;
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
    // True if the player has accepted a daily task whose goal is in this scene.
    static bool isAtDailyTask() {
        const TaskTrackItemVO* task = session<TaskDataManager>().getRichangVo();
        auto route = task && task->tState == TaskTrackItemVO::ACCEPTED ? task->autoRoute() : std::nullopt;
        return route && route->sceneId == MapUtil::here();
    }
    // True if the player is only passing through the scene: he escorts his cart, or is led to an NPC or a place.
    static bool isPassing() {
        const auto& route = session<PlayerRoute>();
        bool hasGoal = route.goal() && (route.goal()->thingId || route.goal()->cell);
        return route.isDartMove || hasGoal;
    }
    // Called each second in scenes that are made for training: starts the automatic fight when the role has stood still
    // for ten seconds and the player looks at the scene.
    void watch() {
        bool isReady = !Application::inBackground && session<MapData>().sceneReady;
        bool isResting = isReady && avatar().isAtRest() && seesWorld();
        restTime_ = isResting ? restTime_ + 1 : 0;
        if (restTime_ < longestRest) return;
        restTime_ = 0;
        if (MapUtil::isDuplicate()) clearTimer(&SceneEntry::watch);
        else startHook();
    }

    int32_t lastID_ = 0;  // the last scene
    int restTime_ = 0;    // seconds
};

const Controller<SceneEntry> sceneEntry;

}  // namespace
