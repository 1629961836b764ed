#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> r_zhulinghc{"r_zhulinghc"};

}  // namespace Events
