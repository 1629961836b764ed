// Talents (天赋): killed bosses and pills give points, which raise the level of the player's talents.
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

constexpr int32_t pointsChanged = 16;    // the message valuesChanged reports this kind of change
constexpr int32_t tooFewPoints = -3401;  // the text of a refusal

void gain(Role& role, int32_t points) {
    int32_t& allPoints = role.get<Talents>().points;
    allPoints += points;
    role.send(valuesChanged, role.record.id, pointsChanged, points, 0, allPoints);
}

const OnCommand info(Events::snewtianfudata, [](Role& role) {
    return TalentRecord{role.get<Talents>().level, role.get<Talents>().points};
});

const OnCommand rise(Events::snewtianfu_uplvl, [](Role& role) {
    Talents& talents = role.get<Talents>();
    const Value& next = table("new_talent")[talents.level + 1];
    if (next.isNull()) throw Refused{Texts::highestLevel};
    int32_t price = next.i("sub_value");
    if (talents.points < price) throw Refused{tooFewPoints};
    talents.points -= price;
    ++talents.level;
});

const OnStrength given([](Role& role) -> const Value& {
    return table("new_talent")[role.get<Talents>().level]["property"];
});

// A killed boss gives its level as points.
const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    if (deed == Deed::Killed && row.i("boss")) gain(role, row.i("lvl"));
});
// The number of pills that the player needs until the next level.
int64_t usefulPills(Role& role, const Value& effect) {
    const Talents& talents = role.get<Talents>();
    return Growth::portions(Growth::ofTalents(talents.level) - talents.points, effect.i("value"));
}
const OnUse pill("tianfu", usefulPills,
                 [](Role& role, const Value& effect, int32_t count) { gain(role, effect.i("value") * count); });

}  // namespace talents
