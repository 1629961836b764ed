#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> showred_tujianitem{"showred_tujianitem"};  // the player has opened a red packet

// For scripts.
inline constexpr EventOf<> send_tujianredbag{"send_tujianredbag"};

}  // namespace Events
