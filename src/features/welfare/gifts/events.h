#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> updaygiftbut{"updaygiftbut"};

// For scripts.
inline constexpr CommandOf<Undeclared(int32_t, int32_t)> s_dayTime{"s_dayTime", 101810};  // type, id

}  // namespace Events
