// The maze (古墓迷阵) below the square: on each floor four ways lead on, and only one of them is right. It is another
// one each day.
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Server.h"
#include "Thing.h"
#include "world/replication/messages.h"

namespace maze {

using namespace demo;

constexpr int32_t firstFloor = MAP_MOFANG, lastFloor = 30504, bossFloor = MAP_MOFANGBOSS, ways = 4;

// Returns the right way of this floor for today. The numbers have no meaning. They only make the ways look random.
int32_t rightWay(const Server& server, int32_t floor) { return (server.date() * 7 + floor * 13) % 31 % ways; }

bool isAtWay(Role& role, int32_t way) {
    constexpr int reach = 2;  // cells; for the server the player may still be taking his last steps
    const Value& entry = table("battle")[firstFloor]["puzzle_entry"][way];
    Cell cell = role.get<Player>().cell();
    return std::abs(cell.x - entry[0].i()) <= reach && std::abs(cell.y - entry[1].i()) <= reach;
}

// The right way leads the player to the next floor, and from the last one to the boss. A wrong way leads him back to
// the previous floor.
const OnCommand go(chooseMazeWay, [](Role& role, int32_t way) {
    int32_t floor = role.record.sceneId;
    if (floor < firstFloor || floor > lastFloor || !isAtWay(role, way)) return;
    int32_t next = std::max(floor - 1, firstFloor);
    if (way == rightWay(role.server, floor)) next = floor == lastFloor ? bossFloor : floor + 1;
    auto scene = role.server.world.scene(next);
    const Value& entrance = scene->row()["enter"];
    role.get<Player>().travel(scene, {entrance[0].i(), entrance[1].i()});
});

}  // namespace maze
