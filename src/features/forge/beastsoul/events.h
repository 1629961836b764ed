#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

namespace Events {

inline constexpr EventOf<bool> S_BeastSoulIsTrue{"S_BeastSoulIsTrue"};
inline constexpr CommandOf<std::vector<int32_t>()> S_GetBeastSoulData{"S_GetBeastSoulData", 101109};
inline constexpr CommandOf<void(int32_t, int32_t)> S_UseBeastKernel{"S_UseBeastKernel", 101111};

}  // namespace Events
