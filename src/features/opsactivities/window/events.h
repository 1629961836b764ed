#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct ItemCount;

namespace Events {

// What was drawn, and the activity's id.
inline constexpr EventOf<std::vector<ItemCount>, int32_t> get_award_choujian_item{"get_award_choujian_item"};
inline constexpr EventOf<std::vector<ItemCount>, int32_t> GET_AWARD_ROLL_ITEM{"GET_AWARD_ROLL_ITEM"};
// id, row, count
inline constexpr EventOf<int32_t, int32_t, std::optional<int32_t>> GETACTIVITY_AWARD{"GETACTIVITY_AWARD"};
inline constexpr EventOf<> upDateActivitybtn{"upDateActivitybtn"};

// For scripts.
inline constexpr EventOf<std::vector<ItemCount>> get_award_shopdian{"get_award_shopdian"};
inline constexpr EventOf<> upDateRongLianBtn{"upDateRongLianBtn"};

}  // namespace Events
