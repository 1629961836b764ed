#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> upDateYiChuTishi{"upDateYiChuTishi"};

}  // namespace Events
