#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> zhufuzhichange{"zhufuzhichange"};  // the weapon's luck, and its change

}  // namespace Events
