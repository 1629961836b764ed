/*
 * Defines the command that carries a ChosenReward; code building one needs messages.h.
 */
#pragma once
#include "base/event.h"

struct ChosenReward;

namespace Events {

inline constexpr CommandOf<void(ChosenReward)> s_xuanzejiangli{"s_xuanzejiangli", 103203};

}  // namespace Events
