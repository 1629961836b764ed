#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

constexpr int32_t noSuchPlace = -1010;

void travel(Role& role, int32_t scene, Cell cell) {
    auto to = role.server.world.scene(scene);
    if (!to) throw Refused{noSuchPlace};
    Player& player = role.get<Player>();
    if (player.scene == to.get()) to->place(player, to->openNear(cell));
    else player.travel(to, cell);
}

// To wherever he wants: nobody sells shoes that fly here.
const OnCommand fly(100141, [](Role& role, int32_t scene, int16_t x, int16_t y, int32_t) {
    travel(role, scene, {x, y});
});

const OnCommand station(100132, [](Role& role, int32_t id, int32_t index, int32_t) {
    int32_t scene = table("post")[id]["scene"][index].i();
    auto to = role.server.world.scene(scene);
    if (!to) throw Refused{noSuchPlace};
    travel(role, scene, {to->grid.xLen / 2, to->grid.yLen / 2});
    return 0;
});

}  // namespace
