#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// The server has sent the levels of all parts.
inline constexpr EventOf<int32_t> up_equipt_partdate{"up_equipt_partdate"};

}  // namespace Events
