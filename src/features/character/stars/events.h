#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t> S_shenluUpLevel{"S_shenluUpLevel"};  // star, place

}  // namespace Events
