// Everybody against everybody, and nobody knows whom he meets. On some spots an enemy brings more.
#include "Battle.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"

namespace brawl {

using namespace demo;

int32_t withSpot(Role& role, int32_t points) {
    constexpr int32_t rates[] = {1, 2, 3, 8}, range = 3;
    return points * rates[Spots::kindAt(table("battle")[MAP_BRAWL]["auto_pos"], role.get<Player>().cell(), range)];
}

const OnBattle brawl({.scene = MAP_BRAWL, .activity = 71, .worthOf = withSpot, .end = [](Battle& battle) {
                          constexpr int32_t plainEnd = 4;
                          battle.rewardPlaces();
                          battle.each([&](Role& role) { battle.tellEnd(role, plainEnd); });
                      }});

}  // namespace brawl
