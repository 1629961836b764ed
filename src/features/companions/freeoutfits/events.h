#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> mianfeishizhuangUpdate{"mianfeishizhuangUpdate"};  // the player's progress has changed

}  // namespace Events
