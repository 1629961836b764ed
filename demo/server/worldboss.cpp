// The world boss: all players fight him together. Each gets experience and money for the damage that he has done, and
// the best of them get further rewards.
#include "Battle.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnHurt.h"

namespace worldboss {

using namespace demo;

int32_t bossId() { return table("battle")[MAP_SHIJIEBOSS].i("flag_id"); }

struct WorldBoss {
    static constexpr const char* saved = "worldboss";
    int64_t life = 0;  // the life that the boss has left; 0 before he has come
};

// Runs once a second. Spawns the boss if he isn't in the scene, and ends the battle when he was killed. His life is
// saved: if the server is restarted during the battle, he comes again with the life that he had left.
void watchBoss(Battle& battle) {
    constexpr Cell lair{33, 28};
    bool isDead = battle.holder;  // the player who has killed him
    if (isDead) return battle.finish();
    int64_t& savedLife = battle.server.get<WorldBoss>().life;
    auto scene = battle.server.world.scene(MAP_SHIJIEBOSS);
    scene->refills = false;  // monsters don't come back by themselves
    for (const auto& thing : scene->things) {
        auto* monster = thing->as<Monster>();
        if (!monster || monster->record.cid != bossId()) continue;
        savedLife = monster->hp;
        return;
    }
    Monster& boss = scene->spawn(bossId(), scene->openNear(lair));
    if (savedLife) boss.hp = savedLife;
}

// Rewards all players for their damage, and the best ones also for their place.
void finish(Battle& battle) {
    constexpr int32_t withoutPlace = 4;  // the client shows only that the battle is over
    constexpr int32_t experience = 5, money = 4;
    const Value& terms = battle.terms();
    battle.clear();
    battle.server.get<WorldBoss>().life = 0;
    battle.eachWinner([&](Role& role) {
        int32_t points = battle.fighter(role).points;  // the damage that he has done
        std::vector<Value> items{experience, money};
        std::vector<Value> counts{static_cast<int32_t>(points * terms.d("hurt_exp")),
                                  static_cast<int32_t>(points * terms.d("hurt_money"))};
        if (points)
            battle.reward(role, items, counts, "你对首领造成了" + std::to_string(points) + "点伤害，这是你应得的。");
        battle.tellEnd(role, withoutPlace);
    });
    battle.rewardPlaces();
}

int32_t noPointsForKills(Role&, int32_t) { return 0; }
void showBoss(Battle& battle, Role&, Battlefield::Phase& phase, BattleRanks&) { phase.boosdied = battle.holder != 0; }
constexpr int32_t bossActivity = 2;
const OnBattle fight({.scene = MAP_SHIJIEBOSS,
                      .activity = bossActivity,
                      .worthOf = noPointsForKills,
                      .second = watchBoss,
                      .end = finish,
                      .look = showBoss});

// A player gets points for the damage that he does to the boss. The client shows the reward that the points are worth.
// So a player who has already had all rewards of the day gets no points.
const OnHurt wounded([](Living& target, int64_t damage, Player& by) {
    auto* monster = target.as<Monster>();
    bool isBoss = monster && monster->record.cid == bossId() && target.scene->id == MAP_SHIJIEBOSS;
    if (!isBoss) return;
    auto battle = Battle::of(by.role);
    if (battle->rewardsLeft(by.role) > 0) battle->score(by.role, static_cast<int32_t>(damage));
});

// Stores who has killed the boss. The battle ends because of it, see watchBoss().
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && monster == bossId() && role.record.sceneId == MAP_SHIJIEBOSS)
        Battle::of(role)->holder = role.record.id;
});

}  // namespace worldboss
