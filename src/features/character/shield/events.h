#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> shield_data{"shield_data"};

}  // namespace Events
