// The brawl (孤岛乱斗): every player fights against all others, whose names are hidden. On some spots of the
// battlefield kills bring more points.
#include "Battle.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"

namespace brawl {

using namespace demo;

// Multiplies the points for a kill by the factor of the spot on which the player stands.
int32_t multipliedBySpot(Role& role, int32_t points) {
    constexpr int32_t factors[] = {1, 2, 3, 8}, radius = 3;
    const Value& spots = table("battle")[MAP_BRAWL]["auto_pos"];
    return points * factors[Spots::kindAt(spots, role.get<Player>().cell(), radius)];
}

void end(Battle& battle) {
    constexpr int32_t plainEnd = 4;  // the client shows no winner
    battle.rewardPlaces();
    battle.each([&](Role& role) { battle.tellEnd(role, plainEnd); });
}

const OnBattle brawl({.scene = MAP_BRAWL, .activity = 71, .worthOf = multipliedBySpot, .end = end});

}  // namespace brawl
