#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> showred_tujianitem{"showred_tujianitem"};

// For scripts.
inline constexpr EventOf<> send_tujianredbag{"send_tujianredbag"};

}  // namespace Events
