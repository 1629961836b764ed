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

// The cells of a scene. Several scenes can use the same map.
Grid gridOf(int32_t scene) {
    int32_t map = table("scene")[scene].i("loopTo", scene);
    auto grid = Grid::read(table("mmp")["s" + std::to_string(map) + ".mmp"].view());
    if (!grid) throw std::runtime_error("scene " + std::to_string(scene) + " has no grid");
    return *std::move(grid);
}

// The times at which killed bosses come back. They are saved, so that starting the server again doesn't bring the
// bosses back earlier.
struct BossesBack {
    static constexpr const char* saved = "bossesback";
    std::map<int32_t, std::map<int32_t, int32_t>> all;  // by the scene and the boss
};

// The seconds until a boss comes back. A boss who appears at certain hours isn't there before the first of them.
int32_t secondsUntilBack(const Scene& scene, int32_t cid) {
    auto back = scene.bossesBack.find(cid);
    if (back != scene.bossesBack.end() && back->second > scene.server.seconds())
        return back->second - scene.server.seconds();
    int32_t firstTime = table("elite")[cid]["interval"][0].i();  // written as 930 for 9:30
    int32_t hours = firstTime / 100, minutes = firstTime % 100;
    Calendar now(scene.server.now());
    return std::max((hours - now.hours) * 3600 + (minutes - now.minutes) * 60 - now.seconds, 0);
}

}  // namespace scene

Scene::Scene(Server& server, int32_t id)
    : server(server), id(id), grid(scene::gridOf(id)), bossesBack(server.get<scene::BossesBack>().all[id]) {
    // No boss stays away for more than a day. A later time was stored while the machine's clock was wrong.
    constexpr int32_t day = 86400;
    std::erase_if(bossesBack, [&](const auto& boss) { return boss.second > server.seconds() + day; });
}

// Creates all monsters and plants of the scene. Killed bosses of a public scene come when their time is over.
void Scene::fill() {
    constexpr int perRow = 3, distance = 2;  // several of a kind stand in rows
    for (const Value::Field& kind : row()["monster"].fields())
        for (int i = 0; i < kind.value.i("num", 1); ++i) {
            int32_t cid = kind.key.i();
            int x = kind.value.i("posX") + i % perRow * distance;
            int y = kind.value.i("posY") + i / perRow * distance;
            Cell cell = openNear({x, y});
            int32_t secondsAway = refills ? scene::secondsUntilBack(*this, cid) : 0;
            if (ItemConst::isProduce(cid)) add<Plant>(server.newId(), cid, cell);
            else if (secondsAway) spawnLater(cid, cell, secondsAway);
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
    // Searches in growing squares around the cell. The inner cells of each square were tried before.
    for (int distance = 0; distance < std::max(grid.xLen, grid.yLen); ++distance)
        for (int x = cell.x - distance; x <= cell.x + distance; ++x)
            for (int y = cell.y - distance; y <= cell.y + distance; ++y)
                if (!isNear(cell, {x, y}, distance - 1) && isOpen({x, y})) return {x, y};
    return cell;
}

Monster& Scene::spawn(int32_t cid, Cell home) { return add<Monster>(server.newId(), cid, home); }

void Scene::spawnLater(int32_t cid, Cell home, int32_t seconds) {
    if (table("robot")[cid].i("boss")) bossesBack[cid] = server.seconds() + seconds;
    // The new id makes each of these timers different. Otherwise the second of two equal monsters at the same place
    // would replace the first.
    server.after(int64_t{seconds} * 1000, *this, server.newId(), cid, home,
                 [](Scene& scene, int64_t id, int32_t cid, Cell home) { scene.add<Monster>(id, cid, home); });
}

void Scene::enter(Thing& thing) {
    thing.scene = this;
    things.push_back(thing.shared_from_this());
    updateViews(thing);
}

void Scene::leave(Thing& thing) {
    for (Player* player : viewers(thing))
        if (player != &thing) {
            player->role.send(thingGone, thing.id);
            player->seen.erase(thing.id);
        }
    thing.scene = nullptr;
    drop(things, [&](const auto& other) { return other.get() == &thing; });
}

// Lets a figure walk along a path. All players who see it at the beginning get the whole path, also if it ends out of
// their sight.
void Scene::walk(Living& walker, const std::vector<Cell>& path) {
    auto cells = static_cast<int64_t>(path.size());
    walker.busyUntil = server.now() + cells * stepTime / std::max<int64_t>(walker.spd, 1);
    if (path.empty()) return;
    ThingMoves moves{walker.id, walker.spd, {}};
    for (Cell cell : path) moves.pathArr.push_back({static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)});
    for (Player* player : viewers(walker)) player->role.send(thingMoved, moves);
    Cell lastButOne = path.size() > 1 ? path[path.size() - 2] : walker.cell();
    walker.dir = static_cast<int8_t>(MapUtil::getDirection(lastButOne, path.back()));
    walker.px = moves.pathArr.back().x;
    walker.py = moves.pathArr.back().y;
    updateViews(walker);
}

void Scene::place(Thing& thing, Cell to) {
    thing.px = static_cast<int16_t>(to.x);
    thing.py = static_cast<int16_t>(to.y);
    for (Player* player : viewers(thing)) {
        if (player == &thing) player->role.send(goToScene, ScenePlace{id, thing.px, thing.py});
        else player->role.send(thingsNearCame, ThingPlace{thing.id, 1, id, thing.px, thing.py});
    }
    updateViews(thing);
}

std::vector<Player*> Scene::viewers(const Thing& seen) const {
    std::vector<Player*> viewers;
    for (const auto& thing : things) {
        auto* player = thing->as<Player>();
        bool isViewer = player && (player == &seen || player->seen.count(seen.id));
        if (isViewer) viewers.push_back(player);
    }
    return viewers;
}

// Sends a thing to a player who has come near enough to see it. If it is too far away, his client removes it by itself,
// so the server only forgets that he has seen it.
static void updateView(Player& viewer, Thing& thing) {
    if (!Scene::isNear(viewer.cell(), thing.cell(), Scene::view)) {
        viewer.seen.erase(thing.id);
        return;
    }
    bool isNew = viewer.seen.insert(thing.id).second;
    if (!isNew) return;
    thing.enter(viewer.role);
    auto* living = thing.as<Living>();
    if (living && !living->states.empty()) viewer.role.send(fightStatesChanged, statesOf(*living));
}

// Updates what the players near a thing see of it, after it has moved. If it is a player, he also sees what is near.
void Scene::updateViews(Thing& thing) {
    auto* player = thing.as<Player>();
    for (const auto& other : things) {
        if (other.get() == &thing) continue;
        if (auto* viewer = other->as<Player>()) updateView(*viewer, thing);
        if (player) updateView(*player, *other);
    }
}

void Scene::step() {
    constexpr int64_t pauseAfterError = 60'000;
    bool hasPlayers = any(things, [](const auto& thing) { return thing->template as<Player>(); });
    if (isPaused || !hasPlayers) return;
    for (const auto& thing : std::vector(things)) {  // a copy, because some of them may leave the scene meanwhile
        auto* living = thing->as<Living>();
        if (!living || !living->scene || living->busyUntil > server.now()) continue;
        bool hasSucceeded = guarded("somebody in a scene", [&] { living->live(); });
        if (!hasSucceeded) living->busyUntil = server.now() + pauseAfterError;
    }
}

void vanish(Thing& thing) {
    if (thing.scene) thing.scene->leave(thing);
}

// The players and the scenes refer to each other, so the scenes are emptied first.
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
