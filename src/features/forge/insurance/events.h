#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

inline constexpr CommandOf<Undeclared(OwnSlot, int32_t)> s_toubao{"s_toubao", 101124};

}  // namespace Events
