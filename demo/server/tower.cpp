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

enum Refusal { noneCleared = -3403 };

struct Heavens : Climb {
    static constexpr const char* saved = "tower";
    static constexpr Kind kind{
        .scene = MAP_TONGTIAN, .floors = "tongguan", .cleared = climbCleared, .failed = climbFailed};
    explicit Heavens(Role& role) : Climb(role, kind) {}
};
const OnDeed killed(Climb::heard<Heavens>);
const OnRanking ranking(5, [](Role& role) { return role.get<Heavens>().highest; });

const OnCommand state(Events::s_tongtianxinxi, [](Role& role) {
    auto& climb = role.get<Heavens>();
    return TowerState{climb.isThere() ? climb.floor : climb.highest + 1, climb.known(), climb.began, climb.left(),
                      climb.sweepsToday()};
});
const OnCommand enter(Events::s_tongtianjoin, [](Role& role, int32_t wanted) { role.get<Heavens>().enter(wanted); });
const OnCommand next(climbTower, [](Role& role) { role.get<Heavens>().next(); });
const OnCommand leave(Events::s_tongtiantuichu, [](Role& role) { role.get<Excursion>().end(); });

// The rewards of the highest floor, without a fight.
const OnCommand sweep(Events::s_tongtiansaodang, [](Role& role, int32_t) {
    auto& climb = role.get<Heavens>();
    const Value& row = climb.row(climb.highest);
    if (row.isNull()) throw Refused{noneCleared};
    if (climb.sweepsToday() >= climb.row(1).i("saodang")) throw Refused{Texts::sweptToday};
    bool isFree = privilegeOf(role).i("saodang");
    if (!isFree) role.get<Bag>().spend(row["saodang_by"][0].i(), row["saodang_by"][1].i());
    ++climb.sweepsToday();
    role.get<Bag>().reward(row["award_item"], row["award_num"]);
});

}  // namespace tower
