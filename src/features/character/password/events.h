#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_PassWordClearReset{"S_PassWordClearReset"};

}  // namespace Events
