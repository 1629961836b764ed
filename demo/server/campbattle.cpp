// Two camps fight over a field, and whoever has done most for his own is rewarded best.
#include "Asked.h"
#include "Battle.h"
#include "Boards.h"
#include "features/chat/messages.h"
#include "gamedata/Scenes.h"
#include "world/messages.h"

namespace campbattle {

using namespace demo;

// Whoever comes stands by the fewer ones.
int32_t fewer(Battle& battle, Role&) {
    auto first = std::ranges::count(battle.fighters, 1, &Battle::Fighter::camp);
    return first * 2 > static_cast<int64_t>(battle.fighters.size()) ? 2 : 1;
}

void tellCamps(Battle& battle, Role& role, Battlefield::Phase&, BattleRanks&) {
    std::vector<CampOfRole> camps;
    for (const Battle::Fighter& one : battle.fighters) camps.push_back({one.role, one.camp});
    role.get<Boards>().show(newCamps, shortened(camps, &CampOfRole::role, role, mostCamps));
}

// Whoever has fought reads who has won, and finds it in his chat once he was led out.
void end(Battle& battle) {
    constexpr int32_t plainEnd = 4, inChat = 6, won = 792, drawn = 793;
    int32_t bird = battle.pointsOf(1), dragon = battle.pointsOf(2);
    battle.rewardPlaces();
    battle.each([&](Role& role) {
        battle.tellEnd(role, plainEnd);
        int32_t place = battle.placeOf(role.record.id);
        if (!place || !role.chat) return;
        if (bird == dragon) role.chat->send(chatNoticeCame, inChat, drawn, place);
        else role.chat->send(chatNoticeCame, inChat, won, std::string(bird > dragon ? "朱雀" : "青龙"), place);
    });
}

const OnBattle camps({.scene = MAP_BENZHEN, .activity = 61, .campOf = fewer, .end = end, .look = tellCamps});

}  // namespace campbattle
