#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

// For scripts.
inline constexpr EventOf<int32_t, int32_t, bool> upbianqianglibao_info{"upbianqianglibao_info"};

}  // namespace Events
