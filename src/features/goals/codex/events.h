#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> showred_tujianitem{"showred_tujianitem"};

}  // namespace Events
