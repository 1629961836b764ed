#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> r_bodyListdata{"r_bodyListdata"};

}  // namespace Events
