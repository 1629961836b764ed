// The Heaven Tower (通天塔): the player climbs it floor by floor. He can also sweep it, which gives the rewards of his
// highest floor without a fight.
#include "gamedata/Tower.h"
#include "Bag.h"
#include "Climb.h"
#include "Excursion.h"
#include "features/dungeons/tower/events.h"
#include "gamedata/Scenes.h"
#include "OnRanking.h"
#include "screens/texts.h"
#include "Tasks.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace tower {

using namespace demo;

enum Refusal { noFloorToSweep = -3403 };

struct Heavens : Climb {
    static constexpr const char* saved = "tower";
    static constexpr Kind kind{
        .scene = MAP_TONGTIAN, .floors = "tongguan", .cleared = climbCleared, .failed = climbFailed};
    explicit Heavens(Role& role) : Climb(role, kind) {}
};
const OnDeed killed(Climb::heard<Heavens>);
constexpr int32_t rankingByFloor = 5;
const OnRanking ranking(rankingByFloor, [](Role& role) { return role.get<Heavens>().highest; });

// Returns the state of the tower for the client: the present or next floor, the highest cleared floor, the second at
// which the fight has begun, the number of monsters that are left, and the sweeps of today.
const OnCommand state(Events::s_tongtianxinxi, [](Role& role) {
    auto& climb = role.get<Heavens>();
    int32_t floor = climb.isThere() ? climb.floor : climb.highest + 1;  // the present floor, or the next one
    return TowerState{floor, climb.known(), climb.began, climb.left(), climb.sweepsToday()};
});
const OnCommand enter(Events::s_tongtianjoin, [](Role& role, int32_t wanted) { role.get<Heavens>().enter(wanted); });
const OnCommand next(climbTower, [](Role& role) { role.get<Heavens>().next(); });
const OnCommand leave(Events::s_tongtiantuichu, [](Role& role) { role.get<Excursion>().end(); });

// Sweeps the tower: the player gets the rewards of his highest floor without a fight. He can do so a limited number of
// times each day. It has a price, except for players with a certain privilege.
const OnCommand sweep(Events::s_tongtiansaodang, [](Role& role, int32_t) {
    auto& climb = role.get<Heavens>();
    const Value& highestFloor = climb.row(climb.highest);
    if (highestFloor.isNull()) throw Refused{noFloorToSweep};
    int32_t sweepsPerDay = climb.row(1).i("saodang");  // only the row of the first floor has this column
    if (climb.sweepsToday() >= sweepsPerDay) throw Refused{Texts::sweptToday};
    bool isFree = privilegeOf(role).i("saodang");
    int32_t currency = highestFloor["saodang_by"][0].i(), price = highestFloor["saodang_by"][1].i();
    if (!isFree) role.get<Bag>().spend(currency, price);
    ++climb.sweepsToday();
    role.get<Bag>().reward(highestFloor["award_item"], highestFloor["award_num"]);
});

}  // namespace tower
