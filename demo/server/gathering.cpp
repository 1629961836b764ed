// Gathering herbs and ore (采集), and digging in the remains of dead bosses (挖尸).
#include "Bag.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Plant.h"
#include "screens/texts.h"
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
constexpr int reach = 2;                       // cells
constexpr int64_t workTime = 4500;             // milliseconds; the client works a little longer
constexpr int64_t longestHold = 2 * workTime;  // milliseconds for which a player can keep others from a plant
constexpr int64_t growingTime = 30000;         // milliseconds until the next plant appears

void checkAlive(const Player& player) {
    constexpr int32_t playerDead = -1372;
    if (player.hp <= 0) throw Refused{playerDead};
}

Plant& plantAt(Player& player, int64_t id) {
    auto plant = player.scene ? player.scene->find<Plant>(id) : nullptr;
    if (!plant || !Scene::isNear(player.cell(), plant->cell(), reach)) throw Refused{outOfReach};
    return *plant;
}

// On the island there is one chest, which players open like a plant. After it was opened, the next one appears beside
// another NPC. The map of the island shows its position to all players there.
constexpr int32_t chest = 509000005;

// Tells the player's client where the chest is. The position 0, 0 means that there is none at the moment.
void showChest(Role& role, int32_t scene) {
    if (scene != Map_BIRNAL || !role.get<Player>().scene) return;
    Cell chestCell{};
    for (const auto& thing : role.get<Player>().scene->things) {
        auto* plant = thing->as<Plant>();
        if (plant && plant->record.cid == chest) chestCell = plant->cell();
    }
    role.send(chestAppeared, int32_t{chestCell.x}, int32_t{chestCell.y});
}
void showChestToAll(const Scene& scene) {
    for (const auto& thing : scene.things)
        if (auto* player = thing->as<Player>()) showChest(player->role, scene.id);
}
const OnDeed entered([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed == Deed::Entered || deed == Deed::Returned) showChest(role, scene);
});

// Plants grow again at the same place. A chest appears beside a random NPC.
Cell nextPlace(const Scene& scene, const Plant& plant) {
    if (plant.record.cid != chest) return plant.cell();
    auto npcs = scene.row()["npc"].fields();
    const Value& npc = npcs[pick(npcs.size())].value;
    return scene.openNear({npc.i("posX") + reach, npc.i("posY") + reach});
}

// Refuses the player while somebody else is gathering the plant. If the other player has held it for too long without
// finishing, he has to stop, so that nobody can block a plant.
void takeFromOthers(const Player& player, const Plant& plant) {
    if (!plant.gatherer || plant.gatherer == player.id) return;
    if (player.role.server.now() < plant.held + longestHold) throw Refused{inUse};
    if (auto idler = player.scene->find<Player>(plant.gatherer)) idler->stopGathering();
}

// The player begins to gather a plant, or stops it.
const OnCommand begin(beginGathering, [](Role& role, const GatherRequest& request) {
    Player& player = role.get<Player>();
    if (!request.stops) checkAlive(player);
    Plant& plant = plantAt(player, request.id);
    takeFromOthers(player, plant);
    int64_t now = role.server.now();
    // A player who begins again and again still counts as holding the plant since his first attempt. This is found out
    // before stopGathering(), which changes plant.since.
    bool isNewHold = plant.last != player.id || now > plant.since + longestHold;
    player.stopGathering();
    if (request.stops) return;
    plant.gather(player, role.record.nickname);
    if (isNewHold) {
        plant.last = player.id;
        plant.held = now;
    }
});
// A player who walks away or attacks stops gathering. His client doesn't send a command for that.
const OnDeed interrupted([](Role& role, Deed deed, int32_t command, int32_t) {
    bool isInterrupted = deed == Deed::Asked && (command == goStep.id || command == beginBlow.id);
    if (isInterrupted) role.get<Player>().stopGathering();
});

void growAgain(Scene& scene, int64_t id, int32_t cid, Cell cell) {
    scene.add<Plant>(id, cid, cell);
    showChestToAll(scene);
}

// The player has gathered the plant: he gets its item, and the plant disappears for a while.
const OnCommand finish(finishGathering, [](Role& role, int64_t id) {
    Player& player = role.get<Player>();
    checkAlive(player);
    Plant& plant = plantAt(player, id);
    if (plant.gatherer != player.id) throw Refused{inUse};
    if (role.server.now() - plant.since < workTime) throw Refused{notYet};
    int32_t cid = plant.record.cid;
    const Value& row = table("grass")[cid];
    plant.gather(player, "");  // releases the plant, even if the bag is full and pack() refuses the item
    role.get<Bag>().pack(row.i("item"), row.i("num"));
    did(role, Deed::Gathered, cid);
    bool holdsMore = row.b("drop_type");  // such as a vein of ore that can be gathered again at once
    if (holdsMore) return;
    Scene& scene = *player.scene;
    Cell next = nextPlace(scene, plant);
    role.server.after(growingTime, scene, plant.id, cid, next, growAgain);
    scene.leave(plant);
    showChestToAll(scene);
});

// How often the player has dug in the remains of each boss of the mansion today.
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
    std::map<int32_t, int32_t> digs;  // by the boss's row in the table "robot"
};

// In the mansion the answer to a dig also contains today's number of digs for each boss.
NoAnswer answerDig(Role& role, DigAnswer answer) {
    if (role.record.sceneId != MAP_PELMAR) {
        role.send(digOut, answer);
        return NoAnswer{};
    }
    MansionDigAnswer mansionAnswer{answer.isDone, answer.isCosting, {}};
    for (auto [monster, digs] : role.get<MansionDigs>().today()) mansionAnswer.counts.push_back({monster, digs});
    role.send(digOut, mansionAnswer);
    return {};
}

// Returns the item that a dig costs, and how many of them; 0 of them if the dig is free. In the mansion the price rises
// with each dig of the day, and the number of digs is limited.
std::pair<int32_t, int32_t> digPrice(Role& role, const Monster& corpse) {
    auto monster = static_cast<int32_t>(corpse.record.cid);
    const Value& mansionRow = table("pmsz_scene")[MAP_PELMAR]["monster_info"][monster];
    if (mansionRow.isNull()) {
        const Value& price = corpse.row["drop_sub"];
        return {price[0].i(), price[1].i()};
    }
    int32_t digs = role.get<MansionDigs>().today()[monster];
    if (digs >= mansionRow.i("max_count")) throw Refused{Texts::conditionsNotMet};
    return {mansionRow.i("ws_item"), mansionRow["ws_num"][digs].i()};
}

Monster& corpseAt(const Player& player, int64_t id) {
    // For the client, a monster that died while it was walking lies up to this many cells behind.
    constexpr int walkedCells = 3;
    auto corpse = player.scene ? player.scene->find<Monster>(id) : nullptr;
    bool canBeDug = corpse && corpse->hp <= 0 && corpse->row.b("isdead");
    if (!canBeDug || !Scene::isNear(player.cell(), corpse->cell(), reach + walkedCells)) throw Refused{outOfReach};
    return *corpse;
}

// The player digs coins out of the remains of a boss. With `asks` he only wants to know whether that costs something,
// and without an id how often he has dug today.
const OnCommand dig(digOut, [](Role& role, const DigRequest& request) {
    if (!request.id) return answerDig(role, {});
    Player& player = role.get<Player>();
    checkAlive(player);
    Monster& corpse = corpseAt(player, request.id);
    auto [priceItem, priceCount] = digPrice(role, corpse);
    bool isPaid = priceCount > 0;
    if (request.asks) return answerDig(role, {.isCosting = isPaid});
    constexpr int32_t coins = 4, coinsPerLevel = 100, paidFactor = 5;
    role.get<Bag>().spend(priceItem, priceCount);
    role.get<Bag>().give(coins, corpse.row.i("lvl") * coinsPerLevel * (isPaid ? paidFactor : 1));
    role.send(plantGathered);  // the client shows how the coins fly into the bag
    ++role.get<MansionDigs>().today()[static_cast<int32_t>(corpse.record.cid)];
    player.scene->leave(corpse);
    return answerDig(role, {.isDone = 1});
});

}  // namespace gathering
