// The maze below the square: each day other ways lead on.
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Server.h"
#include "Thing.h"
#include "world/replication/messages.h"

namespace maze {

using namespace demo;

constexpr int32_t last = 30504, ways = 4;

int32_t rightWay(const Server& server, int32_t floor) { return (server.date() * 7 + floor * 13) % 31 % ways; }

bool isAt(Role& role, int32_t way) {
    constexpr int range = 2;  // he may still be taking the last steps
    const Value& entry = table("battle")[MAP_MOFANG]["puzzle_entry"][way];
    Cell cell = role.get<Player>().cell();
    return std::abs(cell.x - entry[0].i()) <= range && std::abs(cell.y - entry[1].i()) <= range;
}

// Whoever errs finds himself a floor higher.
const OnCommand go(chooseMazeWay, [](Role& role, int32_t way) {
    int32_t floor = role.record.sceneId;
    if (floor < MAP_MOFANG || floor > last || !isAt(role, way)) return;
    bool isRight = way == rightWay(role.server, floor);
    int32_t next = !isRight ? std::max(floor - 1, MAP_MOFANG) : floor == last ? MAP_MOFANGBOSS : floor + 1;
    auto scene = role.server.world.scene(next);
    const Value& enter = scene->row()["enter"];
    role.get<Player>().travel(scene, {enter[0].i(), enter[1].i()});
});

}  // namespace maze
