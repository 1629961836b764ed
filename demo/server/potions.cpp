// The effects of potions and scrolls, which restore life and mana, protect the player or teleport him.
#include "Bag.h"
#include "base/random.h"
#include "features/tasks/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "OnCommand.h"
#include "Server.h"
#include "session/messages.h"
#include "Tasks.h"
#include "world/replication/messages.h"

namespace potions {

using namespace demo;

constexpr int32_t playerIsDead = -1372, cantActNow = -1373, notNeededNow = -1494;  // the texts of refusals
constexpr int32_t manaChanged = 2;  // the message valuesChanged reports this kind of change
constexpr Cell villageSquare{20, 20};

// Returns the player's figure, or refuses the command if the player is dead or between two scenes.
Player& livingPlayer(Role& role) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{cantActNow};
    if (player.hp <= 0) throw Refused{playerIsDead};
    return player;
}

void heal(Role& role, int32_t life) {
    Player& player = livingPlayer(role);
    hurt(player, -life, Hurt::Plain, player);  // negative damage restores life
}
void restoreMana(Role& role, int32_t mana) {
    livingPlayer(role);
    role.record.mp = std::min(role.record.mp + mana, role.record.maxmp);
    role.send(valuesChanged, role.record.id, manaChanged, 0, 0, role.record.mp);
}

// The number of potions that the player needs until his life is full.
int64_t usefulLifePotions(Role& role, const Value& effect) {
    const Player& player = livingPlayer(role);
    return Growth::portions(player.maxhp - player.hp, effect.i("value"));
}
// The number of potions that the player needs until his mana is full.
int64_t usefulManaPotions(Role& role, const Value& effect) {
    livingPlayer(role);
    return Growth::portions(role.record.maxmp - role.record.mp, effect.i("value"));
}
const OnUse heals("blood_magic", usefulLifePotions,
                  [](Role& role, const Value& effect, int32_t count) { heal(role, effect.i("value") * count); });
const OnUse refreshes("magic", usefulManaPotions, [](Role& role, const Value& effect, int32_t count) {
    restoreMana(role, effect.i("value") * count);
});

// An invincibility charm protects the player from all damage for some seconds. A second charm adds its time. Charms
// have no effect in the battle scenes, where players fight each other.
struct Invincible {
    static constexpr bool passes = true;
    int64_t until = 0;
};
bool isInBattleScene(const Role& role) {
    constexpr int32_t battleScenes = 3;  // the first digit of their numbers, which have five
    return role.record.sceneId / 10000 == battleScenes;
}
void endInvincibility(Role& role) { role.send(invincibilityBegan, Invincibility{Invincibility::Ends}); }
const OnUse guards("invincible", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    constexpr int32_t notInThisScene = 180191;
    livingPlayer(role);
    if (isInBattleScene(role)) throw Refused{notInThisScene};
    int64_t now = role.server.now();
    int64_t& until = role.get<Invincible>().until;
    until = std::max(until, now) + int64_t{effect.i("value")} * count * 1000;
    role.send(invincibilityBegan, Invincibility{Invincibility::Begins, static_cast<int32_t>((until - now) / 1000)});
    role.server.after(until - now, role, endInvincibility);  // replaces the timer of an earlier charm
});
const OnBlow unhurt([](Role& role, Damage& damage) {
    if (role.get<Invincible>().until > role.server.now() && !isInBattleScene(role)) damage.amount = 0;
});

// The healer restores all life and mana for a fixed price.
const OnCommand healer(buyPotions, [](Role& role, int32_t) {
    constexpr int32_t healerRow = 6;
    const Value& price = table("fight_sundry")[healerRow]["money_set"];
    const Player& player = livingPlayer(role);
    if (player.hp >= player.maxhp && role.record.mp >= role.record.maxmp) throw Refused{notNeededNow};
    int32_t currency = price[0].i(), amount = price[1].i();
    role.get<Bag>().spend(currency, amount);
    heal(role, role.record.maxhp);
    restoreMana(role, role.record.maxmp);
});

// A pack of potions: using it puts the potions into the bag.
const OnUse opens("blood_gift", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    role.get<Bag>().pack(effect.i("potion"), effect.i("value") * count);
});

// A scroll that teleports the player to the village. It is useful if he isn't already in the safe part of the village,
// or if his main task asks him to use such a scroll.
int64_t usefulReturnScrolls(Role& role, const Value&) {
    const Player& player = livingPlayer(role);
    bool isInVillage = player.scene->id == MAP_VILLAGE && player.scene->isSafe(player.cell());
    auto task = role.get<Tasks>().ofType(TaskTrackItemVO::T_truck);
    bool isTask = task && TaskTrackItemVO{.tID = task->id, .tState = task->state}.asksFor("back_city");
    return !isInVillage || isTask;
}
const OnUse leadsHome("back_city", usefulReturnScrolls,
                      [](Role& role, const Value&, int32_t) { livingPlayer(role).travel(MAP_VILLAGE, villageSquare); });

// A scroll that teleports the player to a random cell of the scene.
const OnUse leadsAnywhere("random_fly", OnUse::once, [](Role& role, const Value&, int32_t) {
    Player& player = livingPlayer(role);
    const Grid& grid = player.scene->grid;
    Cell drawn{static_cast<int>(chance() * static_cast<float>(grid.xLen)),
               static_cast<int>(chance() * static_cast<float>(grid.yLen))};
    player.scene->place(player, player.scene->openNear(drawn));
});

}  // namespace potions
