#include "world/map/MapUtil.h"

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"

#include <map>

namespace {

constexpr int32_t closedForGood = 1;  // in the column "show" of an exit
constexpr int32_t rebirths = 1000;    // a required level above it means rebirths: 1002 for two

// Finds the shortest way from one scene to another, by a breadth-first search. The result doesn't contain the first
// scene; it is empty if there is no way. `isOpen` tells from the column "show" of an exit whether the way may lead
// through it.
std::optional<std::vector<int32_t>> findPath(int32_t from, int32_t to, bool (*isOpen)(int32_t show)) {
    std::map<int32_t, int32_t> before{{from, from}};  // for each reached scene, the one before it on the way
    std::vector<int32_t> reached{from};
    for (size_t i = 0; i < reached.size() && !before.contains(to); ++i)
        for (const Value& exit : MapUtil::getScene(reached[i])["exits"].items()) {
            int32_t next = exit.i("id");
            if (!isOpen(exit.i("show")) || before.contains(next)) continue;
            before[next] = reached[i];
            reached.push_back(next);
        }
    if (!before.contains(to)) return {};
    std::vector<int32_t> path;
    for (int32_t scene = to; scene != from; scene = before[scene]) path.push_back(scene);
    std::ranges::reverse(path);
    return path;
}

// Tells whether the game may lead the player to another scene without asking him: he must be able to walk back from
// there. Exits that are open only during a main task count as well, because the story has led the player through them,
// so he hasn't paid anything to be here.
const Answer roadLeadsBack(mayBeLedTo, [](int32_t scene) {
    auto isEverOpen = [](int32_t show) { return show != closedForGood; };
    return scene <= 0 || findPath(scene, MapUtil::here(), isEverOpen).has_value();
});

}  // namespace

bool MapUtil::showExit(int32_t show) {
    if (!show) return true;
    bool isOfMainTask = show == session<TaskDataManager>().getTaskid();
    return isOfMainTask && show != closedForGood;
}

std::optional<Cell> MapUtil::getExitPoint(int32_t to, int32_t scene) {
    for (const Value& exit : getScene(scene)["exits"].items())
        if (exit.i("id") == to && showExit(exit.i("show"))) return Cell{exit.i("posX"), exit.i("posY")};
    return {};
}

std::optional<std::vector<int32_t>> MapUtil::findMapPath(int32_t from, int32_t to) {
    return findPath(from, to, &MapUtil::showExit);
}

bool MapUtil::iS_Teshu() { return table("loop_boss")[session<TaskDataManager>().getTaskid()].i("enter_id") == here(); }

bool MapUtil::canEnterScence(int32_t scene, Tell tell) {
    const Value &dungeon = table("duplicate")[scene], &row = getScene(scene);
    if (dungeon.isNull() && row.isNull()) return false;
    int32_t level = dungeon.isNull() ? row.i("lvl") : dungeon.i("level");
    if (reachLvl(level, Silently)) return true;
    constexpr int32_t needsLevel = 10133, needsRebirths = 100521;  // texts
    if (tell) Alert(language(level < rebirths ? needsLevel : needsRebirths, level % rebirths));
    return false;
}
