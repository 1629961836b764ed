#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> mianfeishizhuangUpdate{"mianfeishizhuangUpdate"};

}  // namespace Events
