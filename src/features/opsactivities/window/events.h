#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct DrawnItem;

namespace Events {

// The items that the player has won in a draw, and the activity's id, which scripts may leave out. The list is empty
// when the server has refused the draw.
inline constexpr EventOf<std::vector<DrawnItem>, std::optional<int32_t>> get_award_choujian_item{
    "get_award_choujian_item"};
inline constexpr EventOf<std::vector<DrawnItem>, std::optional<int32_t>> GET_AWARD_ROLL_ITEM{"GET_AWARD_ROLL_ITEM"};
// Claims a reward: the activity's id, the row, and how many gifts are claimed together.
inline constexpr EventOf<int32_t, int32_t, std::optional<int32_t>> GETACTIVITY_AWARD{"GETACTIVITY_AWARD"};
// The list of activities, their state or a red dot has changed.
inline constexpr EventOf<> upDateActivitybtn{"upDateActivitybtn"};

// For scripts.
inline constexpr EventOf<std::vector<DrawnItem>> get_award_shopdian{"get_award_shopdian"};
inline constexpr EventOf<> upDateRongLianBtn{"upDateRongLianBtn"};

}  // namespace Events
