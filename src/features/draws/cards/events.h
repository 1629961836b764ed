#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// For scripts: what was claimed, as it was asked for.
inline constexpr EventOf<int32_t, int32_t, int32_t> return_licaitouzi_awardinfo{"return_licaitouzi_awardinfo"};

}  // namespace Events
