#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> upzhuce_info_state{"upzhuce_info_state"};  // the server has said whether a phone is bound
inline constexpr EventOf<> yanzhengchenggong{"yanzhengchenggong"};    // asks whether a phone is bound

}  // namespace Events
