// Everybody fights for himself. Who falls is out; the last one wins, or whoever has done most when the time is up.
#include "Battle.h"
#include "Excursion.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"

namespace contest {

using namespace demo;

// Whoever stays away outlasts nobody.
std::vector<Role*> standing(Battle& battle) {
    std::vector<Role*> all;
    battle.each([&](Role& role) {
        if (role.record.hp > 0 && !battle.fighter(role).isOut && !staysAway(role)) all.push_back(&role);
    });
    return all;
}

void watch(Battle& battle) {
    size_t left = standing(battle).size();
    if (!left || (left == 1 && battle.fighters.size() > 1)) battle.finish();
}

void console(Battle& battle, Role& role) {
    battle.reward(role, std::vector<Value>{battle.terms()["award2"]}, {}, "胜败乃兵家常事，下次再来。");
}

void end(Battle& battle) {
    constexpr int32_t plainEnd = 0, contestEnd = 2;
    bool hadRivals = battle.fighters.size() > 1;  // who was alone has won against nobody
    std::vector<Role*> left = hadRivals ? standing(battle) : std::vector<Role*>();
    auto best = std::ranges::max_element(left, {}, [&](Role* role) { return battle.fighter(*role).points; });
    Role* winner = best == left.end() ? nullptr : *best;
    battle.eachWinner([&](Role& role) {
        if (&role == winner) battle.reward(role, battle.terms()["award1"], {}, "你战胜了所有对手！");
        else if (!battle.fighter(role).isOut) console(battle, role);
        // A player who was alone until the end has neither won nor lost.
        bool isDecided = winner || battle.fighter(role).isOut;
        if (isDecided) battle.tellEnd(role, contestEnd, winner ? winner->record.nickname : "");
        else battle.tellEnd(role, plainEnd, std::string());
    });
}

// He is led out before the others have ended it, so he has his reward at once.
const OnFall falls([](Role& role, Living&) {
    auto battle = Battle::of(role);
    if (!battle || battle->rules.scene != MAP_ZHENGFENG || !battle->isFought()) return;
    battle->fighter(role).isOut = true;
    console(*battle, role);
});

const OnBattle contest({.scene = MAP_ZHENGFENG, .activity = 63, .second = watch, .end = end});

}  // namespace contest
