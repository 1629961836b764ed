// The wing race: an activity with rewards for the tiers of the wings that the player wears.
#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"

namespace wingrace {

using namespace demo;

constexpr int32_t wingRace = 2005;  // the activity
constexpr int32_t wingsPart = 14;   // of the equipment

const OnActivity race(wingRace, [](const Role& role, int32_t, const Value& row) {
    const ItemRecord* wings = role.get<Bag>().worn(wingsPart);
    return wings && table("item")[wings->cid].i("equip_lvl") >= row.i("get_condition1");
});
const OnWear changed([](Role& role) {
    if (role.gate && isActivityOn(role, wingRace)) tellActivity(role, wingRace);
});

}  // namespace wingrace
