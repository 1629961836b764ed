#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// The server has sent to which levels the player has enhanced the parts of his body.
inline constexpr EventOf<int32_t> up_equipt_partdate{"up_equipt_partdate"};

}  // namespace Events
