// Five fields, one behind the other: whoever has the points goes on to where stronger ones wait.
#include "Battle.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "world/replication/events.h"

namespace slaughter {

using namespace demo;

const OnBattle slaughter({.scene = MAP_SHALU_MIN, .last = MAP_SHALU_MAX, .activity = 64, .end = [](Battle& battle) {
                              constexpr int32_t plainEnd = 4, withPrize = 8;
                              battle.rewardPlaces();
                              battle.each([&](Role& role) {
                                  if (battle.rewardsLeft(role) < 0) battle.tellEnd(role, plainEnd);
                                  else battle.tellEnd(role, withPrize, battle.placeOf(role.record.id));
                              });
                          }});

const OnCommand goOn(Events::SHALUTRANSPORT, [](Role& role, int32_t scene) {
    constexpr int32_t notAllowed = -2606;
    auto battle = Battle::of(role);
    bool isLevel =
        scene >= MAP_SHALU_MIN && scene <= MAP_SHALU_MAX && battle && battle == Battle::in(role.server, scene);
    if (!isLevel || battle->fighter(role).points < table("battle")[scene].i("enter_point")) throw Refused{notAllowed};
    const Value& enter = table("scene")[scene]["enter"];
    role.get<Player>().travel(scene, {enter[0].i(), enter[1].i()});
});

}  // namespace slaughter
