// Two camps fight over a field, and whoever has done most for his own is rewarded best.
#include "Battle.h"
#include "Boards.h"
#include "gamedata/Scenes.h"
#include "world/WarVar.h"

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
    role.get<Boards>().show(801102, camps);
}

const OnBattle camps({.scene = MAP_BENZHEN,
                      .activity = 61,
                      .campOf = fewer,
                      .end = [](Battle& battle) { battle.rewardPlaces(); },
                      .look = tellCamps});

}  // namespace campbattle
