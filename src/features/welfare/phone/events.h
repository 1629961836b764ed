#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> upzhuce_info_state{"upzhuce_info_state"};  // it is known whether there is one
inline constexpr EventOf<> yanzhengchenggong{"yanzhengchenggong"};

}  // namespace Events
