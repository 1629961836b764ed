#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> sendzuoshangdata{"sendzuoshangdata"};  // id

}  // namespace Events
