#include "world/map/MapUtil.h"

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"

#include <map>

namespace {

constexpr int32_t closedForGood = 1, firstOfRebirth = 1000;

// Of ways through as many scenes, the one whose exits stand first.
std::optional<std::vector<int32_t>> findPath(int32_t from, int32_t to, bool (*isOpen)(int32_t show)) {
    std::map<int32_t, int32_t> before{{from, from}};  // from which scene one comes
    std::vector<int32_t> reached{from};
    for (size_t i = 0; i < reached.size() && !before.contains(to); ++i)
        for (const Value& exit : MapUtil::getScene(reached[i])["exits"].items())
            if (int32_t next = exit.i("id"); isOpen(exit.i("show")) && before.emplace(next, reached[i]).second)
                reached.push_back(next);
    if (!before.contains(to)) return {};
    std::vector<int32_t> path;
    for (int32_t scene = to; scene != from; scene = before[scene]) path.push_back(scene);
    std::ranges::reverse(path);
    return path;
}

// Some roads of the story are closed again behind him; nobody has chosen to be there.
const Answer roadLeadsBack(mayBeLedTo, [](int32_t scene) {
    auto isRoad = [](int32_t show) { return show != closedForGood; };
    return scene <= 0 || findPath(scene, MapUtil::here(), isRoad).has_value();
});

}  // namespace

bool MapUtil::showExit(int32_t show) {
    return !show || (show != closedForGood && show == session<TaskDataManager>().getTaskid());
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
    if (tell) Alert(language(level < firstOfRebirth ? 10133 : 100521, level % firstOfRebirth));
    return false;
}
