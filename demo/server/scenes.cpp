// Scenes: connecting to the server of a scene, loading it, walking, and going to the next one.
#include "base/lists.h"
#include "Boards.h"
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "gamedata/TaskTrackItemVO.h"
#include "login/messages.h"
#include "net/messages.h"
#include "OnCommand.h"
#include "Server.h"
#include "Tasks.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"

namespace scenes {

using namespace demo;

constexpr int32_t wrongPlace = -1010;
constexpr int exitRange = 4;  // how many cells around the middle of an exit belong to it

// The addresses of the scene servers. Every second scene has another port, so that a client regularly has to change its
// connection, as with a large server.
const OnCommand addresses(listSceneServers, [](Peer& peer) {
    std::vector<SceneLineVO> lines;
    for (const Value::Field& scene : table("scene").fields()) {
        Door door = lines.size() % 2 ? Door::SecondScene : Door::Scene;
        lines.push_back({0, scene.key.i(), "localhost", peer.server.port(door)});
    }
    return lines;
});

// The first command on the connection to a scene server names the character. The connection is closed if nobody plays
// this character at the moment.
const OnCommand enter(enterSceneServer, [](Peer& peer, int64_t id) {
    auto role = peer.server.accounts.findRole(id);
    if (!role || !role->gate) peer.drop();
    else {
        peer.role = role->shared_from_this();
        role->scene = &peer;
    }
    return NoAnswer{};
});

// The client has loaded a scene, so the player appears there. Listeners learn whether he has just entered the game, or
// come from another scene.
const OnCommand ready(beReady, [](Role& role) {
    if (!role.gate) throw Refused{wrongPlace};
    Player& player = role.get<Player>();
    bool entersGame = !role.gate->isReady, wasThere = player.scene;
    role.gate->isReady = true;
    player.arrive();
    if (entersGame) did(role, Deed::Returned, role.record.sceneId);
    else if (!wasThere) did(role, Deed::Travelled, role.record.sceneId);
    role.get<Boards>().clear();
    did(role, Deed::Entered, role.record.sceneId);
});

const OnCommand lookAt(Events::s_thing_init, [](Role& role, int64_t id) {
    role.get<Player>().lookAt(id);
    return NoAnswer{};
});

// Walks along the cells that the client sends. Each must be beside the one before. A client that walks too fast, or
// through something, is put back to the player's real place.
const OnCommand go(goStep, [](Role& role, const PlayerGo& step) {
    constexpr int16_t fastest = 250;
    constexpr int64_t delayedSteps = 3000;  // milliseconds of steps that may arrive at once after a slow connection
    Player& player = role.get<Player>();
    player.spd = std::clamp<int16_t>(step.spd, 1, fastest);
    for (Place to : step.pathArr) {
        Cell cell{to.x, to.y};
        bool canWalk = player.scene && player.hp > 0;
        bool isStep = canWalk && player.scene->isOpen(cell) && Scene::isNear(cell, player.cell(), 1);
        bool isInTime = isStep && player.steps.allows(role.server.now(), Scene::stepTime / player.spd, delayedSteps);
        if (!isInTime) throw Refused{wrongPlace, player.place()};
        player.scene->walk(player, {cell});
    }
    return NoAnswer{};
});

// The cell where a player arrives who comes from another scene. It is some cells away from the exit that leads back,
// towards the middle of the scene. If no exit leads back, it is the entrance of the scene, or else its middle.
Cell arrivalCell(const Scene& from, const Scene& to) {
    Cell middle = to.middle();
    for (const Value& exit : to.row()["exits"].items()) {
        if (exit.i("id") != from.id) continue;
        int x = exit.i("posX"), y = exit.i("posY");
        return {x + std::clamp(middle.x - x, -exitRange, exitRange),
                y + std::clamp(middle.y - y, -exitRange, exitRange)};
    }
    const Value& entrance = to.row()["enter"];
    return entrance.size() ? Cell{entrance[0].i(), entrance[1].i()} : middle;
}

// Whether the player can use an exit. Some exits exist only for players who have a certain main task.
bool isShown(Role& role, const Value& exit) {
    int32_t neededTask = exit.i("show");  // 0: the exit is always there
    auto mainTask = role.get<Tasks>().ofType(TaskTrackItemVO::T_truck);
    return !neededTask || (mainTask && mainTask->id == neededTask);
}
// Takes the player through an exit to the next scene. He has to stand near the exit.
const OnCommand change(goToScene, [](Role& role, int32_t scene) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{wrongPlace};
    bool isAtExit = any(player.scene->row()["exits"].items(), [&](const Value& exit) {
        Cell place{exit.i("posX"), exit.i("posY")};
        return exit.i("id") == scene && isShown(role, exit) && Scene::isNear(player.cell(), place, exitRange);
    });
    auto to = isAtExit ? role.get<Excursion>().beyond(scene) : nullptr;  // null if the player can't go there
    if (!to) throw Refused{wrongPlace};
    player.travel(to, arrivalCell(*player.scene, *to));
    return NoAnswer{};
});

}  // namespace scenes
