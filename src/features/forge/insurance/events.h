#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> s_toubao{"s_toubao"};

}  // namespace Events
