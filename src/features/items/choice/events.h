#pragma once
#include "base/event.h"

struct ChosenReward;

namespace Events {

inline constexpr EventOf<ChosenReward> s_xuanzejiangli{"s_xuanzejiangli"};

}  // namespace Events
