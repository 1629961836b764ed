#pragma once
#include "net/Message.h"

#include <cstdint>

struct WheelDrawn {
    int32_t pool = 0, cell = 0;
};
inline constexpr Push<void(WheelDrawn)> wheelWasTurned{800606};
