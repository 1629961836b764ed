#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct DayTime;

namespace Events {

inline constexpr EventOf<> updaygiftbut{"updaygiftbut"};  // a gift pack may have changed

// For scripts.
inline constexpr CommandOf<std::vector<DayTime>(int32_t type, int32_t id)> s_dayTime{"s_dayTime", 101810};

}  // namespace Events
