// What potions and scrolls do to whoever uses them.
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

constexpr int32_t playerDead = -1372, notNow = -1373, notNeeded = -1494, manaChanged = 2;
constexpr Cell square{20, 20};

Player& living(Role& role) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{notNow};
    if (player.hp <= 0) throw Refused{playerDead};
    return player;
}

void heal(Role& role, int32_t life) {
    Player& player = living(role);
    hurt(player, -life, Hurt::Plain, player);
}
void refresh(Role& role, int32_t magic) {
    living(role);
    role.record.mp = std::min(role.record.mp + magic, role.record.maxmp);
    role.send(valuesChanged, role.record.id, manaChanged, 0, 0, role.record.mp);
}

int64_t lacksLife(Role& role, const Value& effect) {
    const Player& player = living(role);
    return Growth::portions(player.maxhp - player.hp, effect.i("value"));
}
int64_t lacksMagic(Role& role, const Value& effect) {
    living(role);
    return Growth::portions(role.record.maxmp - role.record.mp, effect.i("value"));
}
const OnUse heals("blood_magic", lacksLife,
                  [](Role& role, const Value& effect, int32_t count) { heal(role, effect.i("value") * count); });
const OnUse refreshes("magic", lacksMagic,
                      [](Role& role, const Value& effect, int32_t count) { refresh(role, effect.i("value") * count); });

// For so many seconds no blow does anything, and for longer with a second charm. Players who fight each other must do
// without it.
struct Invincible {
    static constexpr bool passes = true;
    int64_t until = 0;
};
bool isBattle(const Role& role) { return role.record.sceneId / 10000 == 3; }
const OnUse guards("invincible", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    constexpr int32_t notHere = 180191;
    living(role);
    if (isBattle(role)) throw Refused{notHere};
    int64_t now = role.server.now(), &until = role.get<Invincible>().until;
    until = std::max(until, now) + int64_t{effect.i("value")} * count * 1000;
    role.send(invincibilityBegan, Invincibility{Invincibility::Begins, static_cast<int32_t>((until - now) / 1000)});
    role.server.after(until - now, role,
                      [](Role& role) { role.send(invincibilityBegan, Invincibility{Invincibility::Ends}); });
});
const OnBlow unhurt([](Role& role, Damage& damage) {
    if (role.get<Invincible>().until > role.server.now() && !isBattle(role)) damage.amount = 0;
});

const OnCommand healer(buyPotions, [](Role& role, int32_t) {
    const Value& price = table("fight_sundry")[6]["money_set"];
    const Player& player = living(role);
    if (player.hp >= player.maxhp && role.record.mp >= role.record.maxmp) throw Refused{notNeeded};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    heal(role, role.record.maxhp);
    refresh(role, role.record.maxmp);
});

const OnUse opens("blood_gift", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    role.get<Bag>().pack(effect.i("potion"), effect.i("value") * count);
});

// Who rests in the village is there already, but his task may still ask for it.
int64_t isAway(Role& role, const Value&) {
    const Player& player = living(role);
    auto task = role.get<Tasks>().ofType(TaskTrackItemVO::T_truck);
    return player.scene->id != MAP_VILLAGE || !player.scene->isSafe(player.cell()) ||
           (task && TaskTrackItemVO{.tID = task->id, .tState = task->state}.asksFor("back_city"));
}
const OnUse leadsHome("back_city", isAway,
                      [](Role& role, const Value&, int32_t) { living(role).travel(MAP_VILLAGE, square); });

const OnUse leadsAnywhere("random_fly", OnUse::once, [](Role& role, const Value&, int32_t) {
    Player& player = living(role);
    const Grid& grid = player.scene->grid;
    Cell drawn{static_cast<int>(chance() * static_cast<float>(grid.xLen)),
               static_cast<int>(chance() * static_cast<float>(grid.yLen))};
    player.scene->place(player, player.scene->openNear(drawn));
});

}  // namespace potions
