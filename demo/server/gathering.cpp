#include "Bag.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Plant.h"
#include "Server.h"
#include "session/messages.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace demo {

Plant::Plant(int64_t id, int32_t cid, Cell cell)
    : PlantState{{id, cid, table("grass")[cid].s("name"), static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)}},
      Thing(record) {}

void Plant::gather(const Player& player, const std::string& name) {
    gatherer = name.empty() ? 0 : player.id;
    since = player.role.server.now();
    scene->sendNear(*this, somebodyGathers, Gathers{player.id, id, name});
}

}  // namespace demo

namespace gathering {

using namespace demo;

constexpr int32_t outOfReach = -2313, inUse = -2314, notYet = -1;
constexpr int reach = 2;                // cells
constexpr int64_t workTime = 4500;      // milliseconds; the client works a little longer
constexpr int64_t growingTime = 30000;  // milliseconds until another one stands there

void checkAlive(const Player& player) {
    constexpr int32_t playerDead = -1372;
    if (player.hp <= 0) throw Refused{playerDead};
}

Plant& plantAt(Player& player, int64_t id) {
    auto plant = player.scene ? player.scene->find<Plant>(id) : nullptr;
    if (!plant || !Scene::isNear(player.cell(), plant->cell(), reach)) throw Refused{outOfReach};
    return *plant;
}

// A chest lies on the island, each time beside somebody else. The map shows everybody there where it is.
constexpr int32_t chest = 509000005;

void showChest(Role& role, int32_t scene) {
    if (scene != Map_BIRNAL || !role.get<Player>().scene) return;
    Cell at{};  // nowhere
    for (const auto& thing : role.get<Player>().scene->things)
        if (auto* plant = thing->as<Plant>(); plant && plant->record.cid == chest) at = plant->cell();
    role.send(chestAppeared, int32_t{at.x}, int32_t{at.y});
}
void showChest(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* player = thing->as<Player>()) showChest(player->role, scene.id);
}
Cell nextPlace(const Scene& scene, const Plant& plant) {
    if (plant.record.cid != chest) return plant.cell();
    auto people = scene.row()["npc"].fields();
    const Value& owner = people[pick(people.size())].value;
    return scene.openNear({owner.i("posX") + reach, owner.i("posY") + reach});
}
const OnDeed seen([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed == Deed::Entered || deed == Deed::Returned) showChest(role, scene);
});

const OnCommand begin(beginGathering, [](Role& role, const GatherRequest& wanted) {
    Player& player = role.get<Player>();
    if (!wanted.stops) checkAlive(player);
    Plant& plant = plantAt(player, wanted.id);
    int64_t now = role.server.now(), patience = 2 * workTime;
    if (plant.gatherer && plant.gatherer != player.id) {
        if (now < plant.held + patience) throw Refused{inUse};
        if (auto idler = player.scene->find<Player>(plant.gatherer)) idler->stopGathering();
    }
    bool isAnew = plant.last != player.id || now > plant.since + patience;
    player.stopGathering();
    if (wanted.stops) return;
    plant.gather(player, role.record.nickname);
    if (isAnew) {
        plant.last = player.id;
        plant.held = now;
    }
});
// Clients say nothing when he leaves it for something else.
const OnDeed leaves([](Role& role, Deed deed, int32_t what, int32_t) {
    if (deed == Deed::Asked && (what == goStep.id || what == beginBlow.id)) role.get<Player>().stopGathering();
});

const OnCommand finish(finishGathering, [](Role& role, int64_t id) {
    Player& player = role.get<Player>();
    checkAlive(player);
    Plant& plant = plantAt(player, id);
    if (plant.gatherer != player.id) throw Refused{inUse};
    if (role.server.now() - plant.since < workTime) throw Refused{notYet};
    int32_t cid = plant.record.cid;
    const Value& row = table("grass")[cid];
    plant.gather(player, "");  // also when he has no room for it
    role.get<Bag>().pack(row.i("item"), row.i("num"));
    did(role, Deed::Gathered, cid);
    if (row.b("drop_type")) return;
    Scene& scene = *player.scene;
    Cell next = nextPlace(scene, plant);
    role.server.after(growingTime, scene, plant.id, cid, next, [](Scene& scene, int64_t id, int32_t cid, Cell next) {
        scene.add<Plant>(id, cid, next);
        showChest(scene);
    });
    scene.leave(plant);
    showChest(scene);
});

// How often each monster of the mansion was dug today.
struct MansionDigs {
    static constexpr const char* saved = "mansiondigs";
    explicit MansionDigs(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, digs); }
    std::map<int32_t, int32_t>& today() {
        if (role.server.updateDay(day)) digs.clear();
        return digs;
    }
    Role& role;
    int32_t day = 0;
    std::map<int32_t, int32_t> digs;
};

NoAnswer answerDig(Role& role, DigAnswer answer) {
    if (role.record.sceneId != MAP_PELMAR) {
        role.send(digOut, answer);
        return NoAnswer{};
    }
    MansionDigAnswer counts{answer.isDone, answer.isCosting, {}};
    for (auto [monster, digs] : role.get<MansionDigs>().today()) counts.counts.push_back({monster, digs});
    role.send(digOut, counts);
    return {};
}

// Some want an item for it: the first one and how many.
std::pair<int32_t, int32_t> priceOf(Role& role, const Monster& corpse) {
    constexpr int32_t tooOften = -2222;
    auto monster = static_cast<int32_t>(corpse.record.cid);
    const Value &item = corpse.row["drop_sub"], &counted = table("pmsz_scene")[MAP_PELMAR]["monster_info"][monster];
    if (counted.isNull()) return {item[0].i(), item[1].i()};
    int32_t digs = role.get<MansionDigs>().today()[monster];
    if (digs >= counted.i("max_count")) throw Refused{tooOften};
    return {counted.i("ws_item"), counted["ws_num"][digs].i()};
}

// What a boss holds beside what it drops.
const OnCommand dig(digOut, [](Role& role, const DigRequest& wanted) {
    if (!wanted.id) return answerDig(role, {});
    Player& player = role.get<Player>();
    checkAlive(player);
    auto corpse = player.scene ? player.scene->find<Monster>(wanted.id) : nullptr;
    bool isThere = corpse && corpse->hp <= 0 && corpse->row.b("isdead");
    constexpr int way = 3;  // whoever died on his way lies that much behind for the client
    if (!isThere || !Scene::isNear(player.cell(), corpse->cell(), reach + way)) throw Refused{outOfReach};
    auto [item, count] = priceOf(role, *corpse);
    if (wanted.asks) return answerDig(role, {.isCosting = count > 0});
    constexpr int32_t coins = 4, perLevel = 100, forPayers = 5;
    role.get<Bag>().spend(item, count);
    role.get<Bag>().give(coins, corpse->row.i("lvl") * perLevel * (count ? forPayers : 1));
    role.send(plantGathered);  // it flies into his bag
    ++role.get<MansionDigs>().today()[static_cast<int32_t>(corpse->record.cid)];
    player.scene->leave(*corpse);
    return answerDig(role, {.isDone = 1});
});

}  // namespace gathering
