#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> jihuohero_chibang{"jihuohero_chibang"};

// For scripts.
inline constexpr EventOf<> upchibanglvl{"upchibanglvl"};

}  // namespace Events
