#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_PassWordClearReset{"S_PassWordClearReset"};  // keeps a password that waits to be cleared

}  // namespace Events
