#include "Scene.h"

#include "base/calendar.h"
#include "base/lists.h"
#include "base/report.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "Plant.h"
#include "Server.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace demo {

namespace scene {

Grid gridOf(int32_t scene) {
    int32_t map = table("scene")[scene].i("loopTo", scene);
    auto grid = Grid::read(table("mmp")["s" + std::to_string(map) + ".mmp"].view());
    if (!grid) throw std::runtime_error("scene " + std::to_string(scene) + " has no grid");
    return *std::move(grid);
}

// Whom somebody has killed stays away, whoever starts the server anew meanwhile.
struct BossesBack {
    static constexpr const char* saved = "bossesback";
    std::map<int32_t, std::map<int32_t, int32_t>> all;  // by the scene
};

// For so many seconds. Who comes at his hours only isn't there before the first one of the day.
int32_t awayStill(const Scene& scene, int32_t cid) {
    auto back = scene.bossesBack.find(cid);
    if (back != scene.bossesBack.end() && back->second > scene.server.seconds())
        return back->second - scene.server.seconds();
    int32_t first = table("elite")[cid]["interval"][0].i();
    Calendar now(scene.server.now());
    return std::max((first / 100 - now.hours) * 3600 + (first % 100 - now.minutes) * 60 - now.seconds, 0);
}

}  // namespace scene

Scene::Scene(Server& server, int32_t id)
    : server(server), id(id), grid(scene::gridOf(id)), bossesBack(server.get<scene::BossesBack>().all[id]) {
    constexpr int32_t longest = 86400;  // or the clock was wrong when he fell
    std::erase_if(bossesBack, [&](const auto& boss) { return boss.second > server.seconds() + longest; });
}

void Scene::fill() {
    for (const Value::Field& place : row()["monster"].fields())
        for (int i = 0; i < place.value.i("num", 1); ++i) {
            int32_t cid = place.key.i();
            Cell cell = openNear({place.value.i("posX") + i % 3 * 2, place.value.i("posY") + i / 3 * 2});
            int32_t away = refills ? scene::awayStill(*this, cid) : 0;
            if (ItemConst::isProduce(cid)) add<Plant>(server.newId(), cid, cell);
            else if (away) spawnLater(cid, cell, away);
            else spawn(cid, cell);
        }
}

const Value& Scene::row() const { return table("scene")[id]; }

void Scene::admit(Role& role) const {
    constexpr int32_t tooLow = -2101;
    if (!hasReached(role, row().i("lvl"))) throw Refused{tooLow};
    for (auto check : OnEachGate::all()) check(role, id);
    if (auto check = OnGate::find(id)) (*check)(role, id);
}

bool Scene::isSafe(Cell cell) const {
    return any(row()["safety"].items(), [&](const Value& zone) {
        return std::abs(cell.x - zone.i("posX")) <= zone.i("rangeX") &&
               std::abs(cell.y - zone.i("posY")) <= zone.i("rangeY");
    });
}

Cell Scene::openNear(Cell cell) const {
    cell = {std::clamp(cell.x, 0, grid.xLen - 1), std::clamp(cell.y, 0, grid.yLen - 1)};
    for (int distance = 0; distance < std::max(grid.xLen, grid.yLen); ++distance)
        for (int x = cell.x - distance; x <= cell.x + distance; ++x)
            for (int y = cell.y - distance; y <= cell.y + distance; ++y)
                if (!isNear(cell, {x, y}, distance - 1) && isOpen({x, y})) return {x, y};
    return cell;
}

Monster& Scene::spawn(int32_t cid, Cell home) { return add<Monster>(server.newId(), cid, home); }

void Scene::spawnLater(int32_t cid, Cell home, int32_t seconds) {
    if (table("robot")[cid].i("boss")) bossesBack[cid] = server.seconds() + seconds;
    // Two of a kind may have one home.
    server.after(int64_t{seconds} * 1000, *this, server.newId(), cid, home,
                 [](Scene& scene, int64_t id, int32_t cid, Cell home) { scene.add<Monster>(id, cid, home); });
}

void Scene::enter(Thing& thing) {
    thing.scene = this;
    things.push_back(thing.shared_from_this());
    look(thing);
}

void Scene::leave(Thing& thing) {
    for (Player* player : viewers(thing))
        if (player != &thing) {
            player->role.send(thingGone, thing.id);
            player->seen.erase(thing.id);
        }
    thing.scene = nullptr;
    drop(things, [&](const auto& one) { return one.get() == &thing; });
}

// Whoever saw the beginning is told where it ends, also when that is out of his sight.
void Scene::walk(Living& who, const std::vector<Cell>& path) {
    who.busyUntil = server.now() + static_cast<int64_t>(path.size()) * stepTime / std::max<int64_t>(who.spd, 1);
    if (path.empty()) return;
    ThingMoves moves{who.id, who.spd, {}};
    for (Cell cell : path) moves.pathArr.push_back({static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)});
    for (Player* player : viewers(who)) player->role.send(thingMoved, moves);
    Cell before = path.size() > 1 ? path[path.size() - 2] : who.cell();
    who.dir = static_cast<int8_t>(MapUtil::getDirection(before, path.back()));
    who.px = moves.pathArr.back().x;
    who.py = moves.pathArr.back().y;
    look(who);
}

void Scene::place(Thing& thing, Cell to) {
    thing.px = static_cast<int16_t>(to.x);
    thing.py = static_cast<int16_t>(to.y);
    for (Player* player : viewers(thing)) {
        if (player == &thing) player->role.send(goToScene, ScenePlace{id, thing.px, thing.py});
        else player->role.send(thingsNearCame, ThingPlace{thing.id, 1, id, thing.px, thing.py});
    }
    look(thing);
}

std::vector<Player*> Scene::viewers(const Thing& seen) const {
    std::vector<Player*> viewers;
    for (const auto& thing : things)
        if (auto* player = thing->as<Player>(); player && (player == &seen || player->seen.count(seen.id)))
            viewers.push_back(player);
    return viewers;
}

// Shows it to all who have come near, and all of them to it. Who is far away is forgotten, as the clients do.
void Scene::look(Thing& thing) {
    auto update = [](Player* viewer, Thing& seen) {
        if (!viewer || viewer == &seen) return;
        if (!isNear(viewer->cell(), seen.cell(), view)) viewer->seen.erase(seen.id);
        else if (viewer->seen.insert(seen.id).second) {
            seen.enter(viewer->role);
            if (auto* living = seen.as<Living>(); living && !living->states.empty())
                viewer->role.send(fightStatesChanged, statesOf(*living));
        }
    };
    for (const auto& other : things) {
        update(other->as<Player>(), thing);
        update(thing.as<Player>(), *other);
    }
}

void Scene::step() {
    constexpr int64_t rest = 60'000;  // of whoever can't do what he wants
    if (isPaused || !any(things, [](const auto& thing) { return thing->template as<Player>(); })) return;
    for (const auto& thing : std::vector(things))
        if (auto* living = thing->as<Living>(); living && living->scene && living->busyUntil <= server.now())
            if (!guarded("somebody in a scene", [&] { living->live(); })) living->busyUntil = server.now() + rest;
}

void vanish(Thing& thing) {
    if (thing.scene) thing.scene->leave(thing);
}

// Players hold on to the scene that they are in. Of all that the server has this ends last.
World::~World() {
    for (const auto& [id, scene] : scenes_) scene->things.clear();
    for (const auto& copy : copies_)
        if (auto scene = copy.lock()) scene->things.clear();
    scenes_.clear();
    dead.bury();
}

std::shared_ptr<Scene> World::scene(int32_t id) {
    if (table("scene")[id].isNull() || MapUtil::isDuplicate(id) || MapUtil::isTower(id)) return nullptr;
    auto& scene = scenes_[id];
    if (!scene) {
        scene = made<Scene>(server_, id);
        scene->fill();
    }
    return scene;
}

std::shared_ptr<Scene> World::copy(int32_t id) {
    auto scene = made<Scene>(server_, id);
    scene->refills = false;
    scene->fill();
    copies_.push_back(scene);
    return scene;
}

void World::step() {
    for (const auto& [id, scene] : scenes_) scene->step();
    drop(copies_, [](const auto& copy) { return copy.expired(); });
    for (const auto& copy : std::vector(copies_))
        if (auto scene = copy.lock()) scene->step();
}

}  // namespace demo
