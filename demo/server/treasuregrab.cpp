// Whoever fells the dragon has its treasure, until somebody fells him. Who holds it in the end has won.
#include "Battle.h"
#include "Deeds.h"
#include "Excursion.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"

namespace treasuregrab {

using namespace demo;

constexpr int32_t dragon = 500930041;

void carry(Battle& battle) {
    constexpr int32_t carries = 29, seconds = 3;
    auto role = battle.server.accounts.findRole(battle.holder);
    Player* carrier = role && Battle::of(*role) == &battle ? &role->get<Player>() : nullptr;
    if (!carrier || carrier->hp <= 0 || staysAway(*role)) {
        battle.holder = 0;
        return;
    }
    if (!role->gate) return;
    affect(*carrier, carries, 1, seconds, *carrier);
    ++battle.fighter(*role).points;
}

void end(Battle& battle) {
    constexpr int32_t plainEnd = 0;
    auto winner = battle.server.accounts.findRole(battle.holder);
    std::string name = winner ? winner->record.nickname : "";
    battle.eachWinner([&](Role& role) {
        const Value& award = battle.terms()[&role == winner ? "award1" : "award2"];
        battle.reward(role, award["award_item"], award["award_num"],
                      name.empty() ? "没有人夺得宝物。" : name + "夺得了宝物！");
        battle.tellEnd(role, plainEnd, name);
    });
}

const OnBattle treasure({.scene = MAP_DUOBAO, .activity = 62, .second = carry, .end = end});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto battle = deed == Deed::Killed && monster == dragon ? Battle::of(role) : nullptr;
    if (battle && battle->isFought() && !battle->holder) battle->holder = role.record.id;
});
const OnFall fell([](Role& role, Living& killer) {
    auto battle = role.record.sceneId == MAP_DUOBAO ? Battle::of(role) : nullptr;
    if (battle && battle->holder == role.record.id) battle->holder = killer.master() ? killer.master()->id : 0;
});

}  // namespace treasuregrab
