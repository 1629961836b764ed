#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_addmountsshu{"r_addmountsshu"};  // the player has got a mount, or its next tier
// Puts gear on the mount or takes it off. The values are the kind of gear, and 1 to take it off.
inline constexpr EventOf<int32_t, int32_t> s_zhuangbeimaju{"s_zhuangbeimaju"};

}  // namespace Events
