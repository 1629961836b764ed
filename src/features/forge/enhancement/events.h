#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> up_equipt_partdate{
    "up_equipt_partdate"};  // the server has sent the levels of all parts

}  // namespace Events
