#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<bool> S_BeastSoulIsTrue{"S_BeastSoulIsTrue"};
inline constexpr EventOf<> S_GetBeastSoulData{"S_GetBeastSoulData"};
inline constexpr EventOf<int32_t, int32_t> S_UseBeastKernel{"S_UseBeastKernel"};

}  // namespace Events
