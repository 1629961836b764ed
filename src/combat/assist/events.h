#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_PassWordManage{"S_PassWordManage"};  // opens the window of the second password

}  // namespace Events
