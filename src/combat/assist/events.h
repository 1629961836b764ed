#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_PassWordManage{"S_PassWordManage"};

}  // namespace Events
