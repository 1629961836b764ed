#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"

namespace wingrace {

using namespace demo;

constexpr int32_t wingRace = 2005, wings = 14;

// Rewards for the tiers of the wings that one wears.
const OnActivity race(wingRace, [](const Role& role, int32_t, const Value& row) {
    const ItemRecord* worn = role.get<Bag>().worn(wings);
    return worn && table("item")[worn->cid].i("equip_lvl") >= row.i("get_condition1");
});
const OnWear changed([](Role& role) {
    if (role.gate && isActivityOn(role, wingRace)) tellActivity(role, wingRace);
});

}  // namespace wingrace
