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
constexpr int exitRange = 4;  // of a way out, around its middle

// Every second scene is served on a port of its own, so that clients change theirs on the way.
const OnCommand addresses(listSceneServers, [](Peer& peer) {
    std::vector<SceneLineVO> all;
    for (const Value::Field& scene : table("scene").fields()) {
        Door door = all.size() % 2 ? Door::SecondScene : Door::Scene;
        all.push_back({0, scene.key.i(), "localhost", peer.server.port(door)});
    }
    return all;
});

// The first word on a scene's link: who is there. Only somebody who plays already is let in.
const OnCommand enter(enterSceneServer, [](Peer& peer, int64_t id) {
    auto role = peer.server.accounts.findRole(id);
    if (!role || !role->gate) peer.drop();
    else {
        peer.role = role->shared_from_this();
        role->scene = &peer;
    }
    return NoAnswer{};
});

const OnCommand ready(beReady, [](Role& role) {
    if (!role.gate) throw Refused{wrongPlace};
    bool returns = !std::exchange(role.gate->isReady, true), isThere = role.get<Player>().scene;
    role.get<Player>().arrive();
    if (returns) did(role, Deed::Returned, role.record.sceneId);
    else if (!isThere) did(role, Deed::Travelled, role.record.sceneId);
    role.get<Boards>().clear();
    did(role, Deed::Entered, role.record.sceneId);
});

const OnCommand lookAt(Events::s_thing_init, [](Role& role, int64_t id) {
    role.get<Player>().lookAt(id);
    return NoAnswer{};
});

const OnCommand go(goStep, [](Role& role, const PlayerGo& step) {
    constexpr int16_t fastest = 250;
    constexpr int64_t stall = 3000;  // of a line, after which nobody is to be put back
    Player& player = role.get<Player>();
    player.spd = std::clamp<int16_t>(step.spd, 1, fastest);
    for (Place to : step.pathArr) {
        Cell cell{to.x, to.y};
        bool isStep =
            player.scene && player.hp > 0 && player.scene->isOpen(cell) && Scene::isNear(cell, player.cell(), 1);
        if (!isStep || !player.steps.allows(role.server.now(), Scene::stepTime / player.spd, stall))
            throw Refused{wrongPlace, player.place()};
        player.scene->walk(player, {cell});
    }
    return NoAnswer{};
});

// A way leads to the one that leads back, or else to where one enters its scene.
Cell arrival(const Scene& from, const Scene& to) {
    const Value& enter = to.row()["enter"];
    Cell middle = to.middle();
    for (const Value& exit : to.row()["exits"].items()) {
        if (exit.i("id") != from.id) continue;
        int x = exit.i("posX"), y = exit.i("posY");
        return {x + std::clamp(middle.x - x, -exitRange, exitRange),
                y + std::clamp(middle.y - y, -exitRange, exitRange)};
    }
    return enter.size() ? Cell{enter[0].i(), enter[1].i()} : middle;
}

// Some are there only during a main task.
bool isThere(Role& role, const Value& exit) {
    auto task = role.get<Tasks>().ofType(TaskTrackItemVO::T_truck);
    return !exit.i("show") || (task && task->id == exit.i("show"));
}
const OnCommand change(goToScene, [](Role& role, int32_t scene) {
    Player& player = role.get<Player>();
    bool isAtExit = player.scene && any(player.scene->row()["exits"].items(), [&](const Value& exit) {
                        return exit.i("id") == scene && isThere(role, exit) &&
                               Scene::isNear(player.cell(), {exit.i("posX"), exit.i("posY")}, exitRange);
                    });
    auto to = isAtExit ? role.get<Excursion>().beyond(scene) : nullptr;
    if (!to) throw Refused{wrongPlace};
    player.travel(to, arrival(*player.scene, *to));
    return NoAnswer{};
});

}  // namespace scenes
