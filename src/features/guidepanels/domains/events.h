#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int64_t> XINGCHENXILIPAODIAN_EXP{"XINGCHENXILIPAODIAN_EXP"};  // gain

}  // namespace Events
