#include "Bag.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Plant.h"
#include "Server.h"

using namespace demo;

namespace demo {

Plant::Plant(int64_t id, int32_t cid, Cell cell)
    : PlantState{{id, cid, table("grass")[cid].s("name"), static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)}},
      Thing(record) {}

}  // namespace demo

namespace {

constexpr int32_t outOfReach = -1, isTaken = -1, notYet = -1, bagIsFull = -1406;
constexpr int reach = 2;                // cells
constexpr int64_t workTime = 4500;      // milliseconds; the client works a little longer
constexpr int64_t growingTime = 30000;  // milliseconds until another one stands there

Plant& plantAt(Player& player, int64_t id) {
    Thing* thing = player.scene ? player.scene->find(id) : nullptr;
    Plant* plant = thing ? thing->as<Plant>() : nullptr;
    if (!plant || !Scene::isNear(player.cell(), plant->cell(), reach)) throw Refused{outOfReach};
    return *plant;
}

void tell(Player& player, Plant& plant, const std::string& name) {
    plant.gatherer = name.empty() ? 0 : player.id;
    plant.since = player.role.server.now();
    player.scene->sendNear(plant, 801191, Gathers{player.id, plant.id, name});
}

const OnCommand begin(102313, [](Role& role, const GatherRequest& wanted) {
    Player& player = role.get<Player>();
    Plant& plant = plantAt(player, wanted.id);
    if (plant.gatherer && plant.gatherer != player.id && player.scene->find(plant.gatherer)) throw Refused{isTaken};
    tell(player, plant, wanted.stops ? "" : role.record.nickname);
});

const OnCommand finish(102314, [](Role& role, int64_t id) {
    Player& player = role.get<Player>();
    Plant& plant = plantAt(player, id);
    if (plant.gatherer != player.id) throw Refused{isTaken};
    if (role.server.now() - plant.since < workTime) throw Refused{notYet};
    int32_t cid = plant.record.cid;
    const Value& row = table("grass")[cid];
    tell(player, plant, "");
    if (!role.get<Bag>().add(row.i("item"), row.i("num"))) throw Refused{bagIsFull};
    did(role, Deed::Gathered, cid);
    if (row.b("drop_type")) return;
    Scene& scene = *player.scene;
    role.server.after(growingTime, scene.weak_from_this(), [scene = &scene, cid, x = plant.px, y = plant.py] {
        scene->add<Plant>(scene->server.newId(), cid, Cell{x, y});
    });
    scene.leave(plant);
});

// What a boss holds beside what it drops.
const OnCommand dig(101815, [](Role& role, const DigRequest& wanted) {
    if (!wanted.id) return DigAnswer{};
    Player& player = role.get<Player>();
    Thing* thing = player.scene ? player.scene->find(wanted.id) : nullptr;
    Monster* corpse = thing ? thing->as<Monster>() : nullptr;
    bool isThere = corpse && corpse->hp <= 0 && corpse->row.b("isdead");
    constexpr int way = 3;  // whoever died on his way lies that much behind for the client
    if (!isThere || !Scene::isNear(player.cell(), corpse->cell(), reach + way)) throw Refused{outOfReach};
    if (wanted.asks) return DigAnswer{};
    constexpr int32_t coins = 4, perLevel = 100;
    role.get<Bag>().add(coins, corpse->row.i("lvl") * perLevel);
    player.scene->leave(*corpse);
    return DigAnswer{1, 0, 0};
});

}  // namespace
