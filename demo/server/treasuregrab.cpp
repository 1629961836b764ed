// The treasure grab (夺宝): the player who kills the dragon carries its treasure. If another player kills him, that
// player takes the treasure. Whoever carries it at the end has won.
#include "Battle.h"
#include "Deeds.h"
#include "Excursion.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"

namespace treasuregrab {

using namespace demo;

constexpr int32_t dragon = 500930041;

// Runs once a second. The player who carries the treasure (`battle.holder`) is marked for everybody to see, and gets a
// point. If he has left, is dead or stays away too long after a lost connection, nobody has the treasure any more, and
// the dragon has to be killed again.
void watchCarrier(Battle& battle) {
    constexpr int32_t carriesTreasure = 29, seconds = 3;  // the state that marks the carrier, and how long it lasts
    auto role = battle.server.accounts.findRole(battle.holder);
    Player* carrier = role && Battle::of(*role) == &battle ? &role->get<Player>() : nullptr;
    if (!carrier || carrier->hp <= 0 || staysAway(*role)) {
        battle.holder = 0;
        return;
    }
    bool isOnline = role->gate;
    if (!isOnline) return;
    affect(*carrier, carriesTreasure, 1, seconds, *carrier);
    ++battle.fighter(*role).points;
}

void finish(Battle& battle) {
    constexpr int32_t withName = 0;  // the client shows the winner's name
    auto winner = battle.server.accounts.findRole(battle.holder);
    std::string name = winner ? winner->record.nickname : "";
    std::string text = winner ? name + "夺得了宝物！" : "没有人夺得宝物。";
    battle.eachWinner([&](Role& role) {
        const Value& award = battle.terms()[&role == winner ? "award1" : "award2"];
        battle.reward(role, award["award_item"], award["award_num"], text);
        battle.tellEnd(role, withName, name);
    });
}

constexpr int32_t grabActivity = 62;
const OnBattle treasure({.scene = MAP_DUOBAO, .activity = grabActivity, .second = watchCarrier, .end = finish});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto battle = deed == Deed::Killed && monster == dragon ? Battle::of(role) : nullptr;
    if (battle && battle->isFought() && !battle->holder) battle->holder = role.record.id;
});
// If the player who carries the treasure is killed by another player, that player gets it. If a monster has killed him,
// nobody has the treasure.
const OnFall fell([](Role& role, Living& killer) {
    auto battle = role.record.sceneId == MAP_DUOBAO ? Battle::of(role) : nullptr;
    if (!battle || battle->holder != role.record.id) return;
    auto player = killer.master();
    battle->holder = player ? player->id : 0;
});

}  // namespace treasuregrab
