// The slaughter (杀戮): a battle on five fields. With enough points a player can go on to the next field, where the
// opponents are stronger.
#include "Battle.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "world/replication/events.h"

namespace slaughter {

using namespace demo;

void finish(Battle& battle) {
    constexpr int32_t withoutReward = 4, withReward = 8;  // the client shows these kinds of an end differently
    battle.rewardPlaces();
    battle.each([&](Role& role) {
        bool isRewarded = battle.rewardsLeft(role) >= 0;  // the rewards of a day are limited
        if (isRewarded) battle.tellEnd(role, withReward, battle.placeOf(role.record.id));
        else battle.tellEnd(role, withoutReward);
    });
}
constexpr int32_t slaughterActivity = 64;
const OnBattle slaughter({.scene = MAP_SHALU_MIN, .last = MAP_SHALU_MAX, .activity = slaughterActivity, .end = finish});

// Takes the player to another field of the battle that he is in.
const OnCommand goOn(Events::SHALUTRANSPORT, [](Role& role, int32_t scene) {
    constexpr int32_t notAllowed = -2606;
    auto battle = Battle::of(role);
    bool isField = scene >= MAP_SHALU_MIN && scene <= MAP_SHALU_MAX;
    bool isSameBattle = isField && battle && battle == Battle::in(role.server, scene);
    if (!isSameBattle) throw Refused{notAllowed};
    int32_t neededPoints = table("battle")[scene].i("enter_point");
    if (battle->fighter(role).points < neededPoints) throw Refused{notAllowed};
    const Value& enter = table("scene")[scene]["enter"];
    role.get<Player>().travel(scene, {enter[0].i(), enter[1].i()});
});

}  // namespace slaughter
