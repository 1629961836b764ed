#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t, bool> zanzhuchongzhi_info{"zanzhuchongzhi_info"};

// For scripts.
inline constexpr EventOf<int32_t, int32_t, bool> up_liangxuchongzhi2{
    "up_liangxuchongzhi2"};  // the activity, the row, and whether it was claimed

}  // namespace Events
