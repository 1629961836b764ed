// The battle of two camps (阵营大战): the Vermilion Bird and the Azure Dragon fight for points. The players are
// rewarded by their places.
#include "Asked.h"
#include "Battle.h"
#include "Boards.h"
#include "features/chat/messages.h"
#include "gamedata/Scenes.h"
#include "world/messages.h"

namespace campbattle {

using namespace demo;

constexpr int32_t bird = 1, dragon = 2;  // the camps

// Returns the camp for a player who enters: the one with fewer fighters.
int32_t smallerCamp(Battle& battle, Role&) {
    auto birds = std::ranges::count(battle.fighters, bird, &Battle::Fighter::camp);
    auto dragons = std::ssize(battle.fighters) - birds;
    return birds > dragons ? dragon : bird;
}

void tellCamps(Battle& battle, Role& role, Battlefield::Phase&, BattleRanks&) {
    std::vector<CampOfRole> camps;
    for (const Battle::Fighter& fighter : battle.fighters) camps.push_back({fighter.role, fighter.camp});
    role.get<Boards>().show(newCamps, shortened(camps, &CampOfRole::role, role, mostCamps));
}

// Rewards the players, and tells those who are still there who has won. They also get it as a notice in the chat, where
// they can read it after they have left the battlefield.
void end(Battle& battle) {
    constexpr int32_t plainEnd = 4, inChat = 6, victoryNotice = 792, drawNotice = 793;
    int32_t birdPoints = battle.pointsOf(bird), dragonPoints = battle.pointsOf(dragon);
    std::string winner = birdPoints > dragonPoints ? "朱雀" : "青龙";
    battle.rewardPlaces();
    battle.each([&](Role& role) {
        battle.tellEnd(role, plainEnd);
        int32_t place = battle.placeOf(role.record.id);
        if (!place || !role.chat) return;
        if (birdPoints == dragonPoints) role.chat->send(chatNoticeCame, inChat, drawNotice, place);
        else role.chat->send(chatNoticeCame, inChat, victoryNotice, winner, place);
    });
}

const OnBattle camps({.scene = MAP_BENZHEN, .activity = 61, .campOf = smallerCamp, .end = end, .look = tellCamps});

}  // namespace campbattle
