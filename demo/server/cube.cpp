// The giant of the cube (魔方斗场): only the players with the highest combat power can fight against him. The reward
// depends on their place in the ranking of combat power.
#include "Bag.h"
#include "Battle.h"
#include "Deeds.h"
#include "features/tasks/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "screens/texts.h"
#include "Server.h"

namespace cube {

using namespace demo;

constexpr int32_t giant = 500968031;
constexpr int32_t lowestPlace = 20;  // players below it can't enter

// The player's place in the ranking of combat power. The first place is 1.
int32_t placeOf(Role& role) {
    int32_t place = 1;
    role.server.accounts.eachRole([&](const Role& other) {
        if (other.record.zhandou > role.record.zhandou) ++place;
    });
    return place;
}

const OnCommand place(askCube, [](Role& role) { return placeOf(role); });
const OnGate gate(MAP_CUBE, [](Role& role, int32_t) {
    if (placeOf(role) > lowestPlace) throw Refused{Texts::mayNotGo};
});
const OnCommand join(joinCube, [](Role& role) {
    auto scene = role.server.world.scene(MAP_CUBE);
    const Value& entrance = scene->row()["enter"];
    role.get<Player>().travel(scene, {entrance[0].i(), entrance[1].i()});
});

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed != Deed::Killed || monster != giant) return;
    const Value& prizes = table("battle")[MAP_MOFANG];
    int prize = MoreUtil::rankOf(prizes["award_rank"], placeOf(role));
    int32_t& rewardsToday = role.get<BattleRewards>().of(MAP_CUBE);
    if (prize < 0 || rewardsToday >= prizes.i("rewards")) return;
    ++rewardsToday;
    role.get<Bag>().reward(prizes["award_item"][prize], prizes["award_num"][prize]);
});

}  // namespace cube
