#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct DrawnItem;

namespace Events {

// What was drawn, and the activity's id. A script may leave that out.
inline constexpr EventOf<std::vector<DrawnItem>, std::optional<int32_t>> get_award_choujian_item{
    "get_award_choujian_item"};
inline constexpr EventOf<std::vector<DrawnItem>, std::optional<int32_t>> GET_AWARD_ROLL_ITEM{"GET_AWARD_ROLL_ITEM"};
// id, row, count
inline constexpr EventOf<int32_t, int32_t, std::optional<int32_t>> GETACTIVITY_AWARD{"GETACTIVITY_AWARD"};
inline constexpr EventOf<> upDateActivitybtn{"upDateActivitybtn"};

// For scripts.
inline constexpr EventOf<std::vector<DrawnItem>> get_award_shopdian{"get_award_shopdian"};
inline constexpr EventOf<> upDateRongLianBtn{"upDateRongLianBtn"};

}  // namespace Events
