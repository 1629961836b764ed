#include "Talents.h"
#include "Bag.h"
#include "Deeds.h"
#include "features/character/talents/events.h"
#include "features/character/talents/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

namespace talents {

using namespace demo;

constexpr int32_t pointsChanged = 16, notYet = -3401;  // the first is what the push valuesChanged is about

void gain(Role& role, int32_t points) {
    int32_t& all = role.get<Talents>().points;
    all += points;
    role.send(valuesChanged, role.record.id, pointsChanged, points, 0, all);
}

const OnCommand info(Events::snewtianfudata, [](Role& role) {
    return TalentRecord{role.get<Talents>().level, role.get<Talents>().points};
});

const OnCommand rise(Events::snewtianfu_uplvl, [](Role& role) {
    Talents& talents = role.get<Talents>();
    const Value& next = table("new_talent")[talents.level + 1];
    if (next.isNull()) throw Refused{Texts::highestLevel};
    if (talents.points < next.i("sub_value")) throw Refused{notYet};
    talents.points -= next.i("sub_value");
    ++talents.level;
});

const OnStrength given([](Role& role) -> const Value& {
    return table("new_talent")[role.get<Talents>().level]["property"];
});

// Bosses teach something.
const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    if (deed == Deed::Killed && row.i("boss")) gain(role, row.i("lvl"));
});
int64_t helps(Role& role, const Value& effect) {
    const Talents& now = role.get<Talents>();
    return Growth::portions(Growth::ofTalents(now.level) - now.points, effect.i("value"));
}
const OnUse pill("tianfu", helps,
                 [](Role& role, const Value& effect, int32_t count) { gain(role, effect.i("value") * count); });

}  // namespace talents
