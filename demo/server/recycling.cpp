#include "OnActivity.h"

namespace recycling {

using namespace demo;

const OnActivity recycling(XinHuoDongGanS::HuiShouId, OnActivity::hasItems,
                           [](Role& role, int32_t place, const Value& row) {
                               OnActivity::handIn(role, place, row);
                               record(role, XinHuoDongGanS::HuiShouId, row["get_condition1"][0].i(),
                                      row["get_condition1_num"][0].i());
                           });

}  // namespace recycling
