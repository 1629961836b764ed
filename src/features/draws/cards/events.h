#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// For scripts.
inline constexpr EventOf<int32_t, int32_t, bool> return_licaitouzi_awardinfo{"return_licaitouzi_awardinfo"};

}  // namespace Events
