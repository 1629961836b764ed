#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

namespace Events {

inline constexpr EventOf<OwnSlot, int32_t> s_toubao{"s_toubao"};

}  // namespace Events
