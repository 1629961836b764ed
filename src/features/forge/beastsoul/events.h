#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

namespace Events {

// The attributes or the kernels in the bag have changed. The value is true if the player can eat a kernel.
inline constexpr EventOf<bool> S_BeastSoulIsTrue{"S_BeastSoulIsTrue"};
inline constexpr CommandOf<std::vector<int32_t>()> S_GetBeastSoulData{"S_GetBeastSoulData", 101109};
inline constexpr CommandOf<void(int32_t cid, int32_t count)> S_UseBeastKernel{"S_UseBeastKernel", 101111};

}  // namespace Events
