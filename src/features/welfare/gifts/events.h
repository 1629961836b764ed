#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> updaygiftbut{"updaygiftbut"};

}  // namespace Events
