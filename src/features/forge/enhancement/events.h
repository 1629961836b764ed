#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> up_equipt_partdate{"up_equipt_partdate"};

}  // namespace Events
