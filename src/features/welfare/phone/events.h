#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> yanzhengchenggong{"yanzhengchenggong"};

}  // namespace Events
