// The giant in the cube, whom only the strongest may challenge. What he leaves goes by their places.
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

constexpr int32_t giant = 500968031, last = 20;

int32_t placeOf(Role& role) {
    int32_t place = 1;
    role.server.accounts.eachRole([&](const Role& other) { place += other.record.zhandou > role.record.zhandou; });
    return place;
}

const OnCommand place(askCube, [](Role& role) { return placeOf(role); });
const OnGate gate(MAP_CUBE, [](Role& role, int32_t) {
    if (placeOf(role) > last) throw Refused{Texts::mayNotGo};
});
const OnCommand join(joinCube, [](Role& role) {
    auto scene = role.server.world.scene(MAP_CUBE);
    const Value& enter = scene->row()["enter"];
    role.get<Player>().travel(scene, {enter[0].i(), enter[1].i()});
});

const OnDeed won([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed != Deed::Killed || monster != giant) return;
    const Value& prizes = table("battle")[MAP_MOFANG];
    int row = MoreUtil::rankOf(prizes["award_rank"], placeOf(role));
    int32_t& rewarded = role.get<BattleRewards>().of(MAP_CUBE);
    if (row < 0 || rewarded >= prizes.i("rewards")) return;
    ++rewarded;
    role.get<Bag>().reward(prizes["award_item"][row], prizes["award_num"][row]);
});

}  // namespace cube
