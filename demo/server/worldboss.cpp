// A boss for everybody at once. Each wound is worth something, and whoever hurts it most gets the best of it.
#include "Battle.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnHurt.h"

namespace worldboss {

using namespace demo;

int32_t boss() { return table("battle")[MAP_SHIJIEBOSS].i("flag_id"); }

struct WorldBoss {
    static constexpr const char* saved = "worldboss";
    int64_t life = 0;  // what the boss has left in this battle, 0 before it has come
};

// The boss comes once in each battle. After a new start of the server it comes back as wounded as it was.
void watch(Battle& battle) {
    constexpr Cell lair{33, 28};
    if (battle.holder) return battle.finish();
    int64_t& life = battle.server.get<WorldBoss>().life;
    auto scene = battle.server.world.scene(MAP_SHIJIEBOSS);
    scene->refills = false;
    for (const auto& thing : scene->things)
        if (auto* monster = thing->as<Monster>(); monster && monster->record.cid == boss()) {
            life = monster->hp;
            return;
        }
    Monster& monster = scene->spawn(boss(), scene->openNear(lair));
    if (life) monster.hp = life;
}

void end(Battle& battle) {
    constexpr int32_t plainEnd = 4;
    const Value& terms = battle.terms();
    battle.clear();
    battle.server.get<WorldBoss>().life = 0;
    battle.eachWinner([&](Role& role) {
        constexpr int32_t exp = 5, money = 4;
        int32_t points = battle.fighter(role).points;
        std::vector<Value> items{exp, money}, counts;
        for (const char* worth : {"hurt_exp", "hurt_money"})
            counts.emplace_back(static_cast<int32_t>(points * terms.d(worth)));
        if (points)
            battle.reward(role, items, counts, "你对首领造成了" + std::to_string(points) + "点伤害，这是你应得的。");
        battle.tellEnd(role, plainEnd);
    });
    battle.rewardPlaces();
}

const OnBattle fight({.scene = MAP_SHIJIEBOSS,
                      .activity = 2,
                      .worthOf = [](Role&, int32_t) { return 0; },  // only wounds count
                      .second = watch,
                      .end = end,
                      .look = [](Battle& battle, Role&, Battlefield::Phase& phase,
                                 BattleRanks&) { phase.boosdied = battle.holder != 0; }});

// His client shows what his wounds are worth: nothing for whom there is no reward left.
const OnHurt wounded([](Living& target, int64_t damage, Player& by) {
    auto* monster = target.as<Monster>();
    if (!monster || monster->record.cid != boss() || target.scene->id != MAP_SHIJIEBOSS) return;
    if (auto battle = Battle::of(by.role); battle->rewardsLeft(by.role) > 0)
        battle->score(by.role, static_cast<int32_t>(damage));
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && monster == boss() && role.record.sceneId == MAP_SHIJIEBOSS)
        Battle::of(role)->holder = role.record.id;
});

}  // namespace worldboss
