#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> updaygiftbut{"updaygiftbut"};

// For scripts.
inline constexpr EventOf<int32_t, int32_t> s_dayTime{"s_dayTime"};  // type, id

}  // namespace Events
