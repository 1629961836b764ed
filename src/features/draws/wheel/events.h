#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t, bool> return_zhuanpan{"return_zhuanpan"};
inline constexpr EventOf<int32_t> ybzhuangpan_award{"ybzhuangpan_award"};  // the cell with the prize

// For scripts.
inline constexpr EventOf<int64_t> upzhuanpan_timenums{"upzhuanpan_timenums"};  // the seconds that are left

}  // namespace Events
