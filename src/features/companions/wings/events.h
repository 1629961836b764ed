#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> jihuohero_chibang{"jihuohero_chibang"};

}  // namespace Events
