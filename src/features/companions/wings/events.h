#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> jihuohero_chibang{"jihuohero_chibang"};
inline constexpr EventOf<> wing_guard{"wing_guard"};
inline constexpr EventOf<> wingLucky_data{"wingLucky_data"};

// For scripts.
inline constexpr EventOf<> upchibanglvl{"upchibanglvl"};

}  // namespace Events
