// Recycling: an activity in which the player hands in items for a reward.
#include "OnActivity.h"

namespace recycling {

using namespace demo;

// Hands in the items of a row, and adds them to the list that shows all players who has handed in what.
void handInAndRecord(Role& role, int32_t place, const Value& row) {
    OnActivity::handIn(role, place, row);
    int32_t item = row["get_condition1"][0].i(), count = row["get_condition1_num"][0].i();
    record(role, XinHuoDongGanS::HuiShouId, item, count);
}
const OnActivity recycling(XinHuoDongGanS::HuiShouId, OnActivity::hasItems, handInAndRecord);

}  // namespace recycling
