#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> r_track_complete{"r_track_complete"};

}  // namespace Events
