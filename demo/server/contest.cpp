// The contest (水域争锋): each player fights for himself, and is out when he dies. The last one wins, or the one with
// the most points when the time is over.
#include "Battle.h"
#include "Excursion.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"

namespace contest {

using namespace demo;

// The players who are still fighting. Those who have lost their connection for too long don't count.
std::vector<Role*> remainingPlayers(Battle& battle) {
    std::vector<Role*> players;
    battle.each([&](Role& role) {
        bool isOut = role.record.hp <= 0 || battle.fighter(role).isOut;
        if (!isOut && !staysAway(role)) players.push_back(&role);
    });
    return players;
}

// Ends the contest when only one player is left. A player who has been alone from the beginning can wait for others.
void finishWhenDecided(Battle& battle) {
    size_t remaining = remainingPlayers(battle).size();
    bool hasWinner = remaining == 1 && battle.fighters.size() > 1;
    if (!remaining || hasWinner) battle.finish();
}

void rewardLoser(Battle& battle, Role& role) {
    battle.reward(role, std::vector<Value>{battle.terms()["award2"]}, {}, "胜败乃兵家常事，下次再来。");
}

// The remaining player with the most points, or null. A player without opponents doesn't win.
Role* winnerOf(Battle& battle) {
    if (battle.fighters.size() < 2) return nullptr;
    std::vector<Role*> players = remainingPlayers(battle);
    auto best = std::ranges::max_element(players, {}, [&](Role* role) { return battle.fighter(*role).points; });
    return best == players.end() ? nullptr : *best;
}

// Rewards the players who are still fighting, and sends the result to all. Players who have died got their reward then,
// see `fall`. If nobody has won, the remaining players get a plain message about the end.
void end(Battle& battle) {
    constexpr int32_t plainEnd = 0, contestEnd = 2;  // messages without and with the name of the winner
    Role* winner = winnerOf(battle);
    std::string winnerName = winner ? winner->record.nickname : "";
    battle.eachWinner([&](Role& role) {
        bool wasOut = battle.fighter(role).isOut;
        if (&role == winner) battle.reward(role, battle.terms()["award1"], {}, "你战胜了所有对手！");
        else if (!wasOut) rewardLoser(battle, role);
        bool isDecided = winner || wasOut;
        if (isDecided) battle.tellEnd(role, contestEnd, winnerName);
        else battle.tellEnd(role, plainEnd, std::string());
    });
}

// A player who dies gets his reward at once, because he leaves before the end of the contest.
const OnFall fall([](Role& role, Living&) {
    auto battle = Battle::of(role);
    bool isContest = battle && battle->rules.scene == MAP_ZHENGFENG && battle->isFought();
    if (!isContest) return;
    battle->fighter(role).isOut = true;
    rewardLoser(*battle, role);
});

const OnBattle contest({.scene = MAP_ZHENGFENG, .activity = 63, .second = finishWhenDecided, .end = end});

}  // namespace contest
