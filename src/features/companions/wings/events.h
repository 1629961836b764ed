#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> jihuohero_chibang{"jihuohero_chibang"};  // the player has activated the wings of his heroes

}  // namespace Events
