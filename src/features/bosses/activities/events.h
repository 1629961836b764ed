#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t, bool> return_qmbosshddata{"return_qmbosshddata"};  // hid, row, claimed

}  // namespace Events
