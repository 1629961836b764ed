// What potions and scrolls do to whoever uses them.
#include "Bag.h"
#include "base/random.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Server.h"
#include "session/messages.h"

namespace potions {

using namespace demo;

constexpr int32_t isDead = -1372, notNow = -1373, manaChanged = 2;
constexpr Cell square{20, 20};

Player& living(Role& role) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{notNow};
    if (player.hp <= 0) throw Refused{isDead};
    return player;
}

void heal(Role& role, int32_t life) {
    Player& player = living(role);
    hurt(player, -life, Hurt::Plain, player);
}
void refresh(Role& role, int32_t magic) {
    living(role);
    role.record.mp = std::min(role.record.mp + magic, role.record.maxmp);
    role.send(800309, role.record.id, manaChanged, 0, 0, role.record.mp);
}

const OnUse heals("blood_magic",
                  [](Role& role, const Value& effect, int32_t count) { heal(role, effect.i("value") * count); });
const OnUse refreshes("magic",
                      [](Role& role, const Value& effect, int32_t count) { refresh(role, effect.i("value") * count); });

// For so many seconds no blow does anything. Players who fight each other must do without it.
struct Invincible {
    static constexpr bool passes = true;
    int64_t until = 0;
};
bool isBattle(const Role& role) { return role.record.sceneId / 10000 == 3; }
const OnUse guards("invincible", [](Role& role, const Value& effect, int32_t) {
    constexpr int32_t notHere = 180191;
    living(role);
    if (isBattle(role)) throw Refused{notHere};
    Server& server = role.server;
    int32_t seconds = effect.i("value");
    role.get<Invincible>().until = server.now() + seconds * 1000;
    role.send(801112, Invincibility{Invincibility::Begins, seconds});
    server.after(seconds * 1000, role, [](Role& role) { role.send(801112, Invincibility{Invincibility::Ends}); });
});
const OnBlow unhurt([](Role& role, int64_t damage, const Living&) {
    return role.get<Invincible>().until > role.server.now() && !isBattle(role) ? 0 : damage;
});

const OnCommand healer(100456, [](Role& role, int32_t) {
    const Value& price = table("fight_sundry")[6]["money_set"];
    living(role);
    role.get<Bag>().spend(price[0].i(), price[1].i());
    heal(role, role.record.maxhp);
    refresh(role, role.record.maxmp);
});

const OnUse opens("blood_gift", [](Role& role, const Value& effect, int32_t count) {
    role.get<Bag>().pack(effect.i("potion"), effect.i("value") * count);
});

const OnUse leadsHome("back_city", [](Role& role, const Value&, int32_t) { living(role).travel(MAP_VILLAGE, square); });

const OnUse leadsAnywhere("random_fly", [](Role& role, const Value&, int32_t) {
    Player& player = living(role);
    const Grid& grid = player.scene->grid;
    Cell drawn{static_cast<int>(chance() * static_cast<float>(grid.xLen)),
               static_cast<int>(chance() * static_cast<float>(grid.yLen))};
    player.scene->place(player, player.scene->openNear(drawn));
});

}  // namespace potions
