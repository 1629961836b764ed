#pragma once
#include "net/Message.h"

#include <cstdint>

// The server has drawn an amount of ingots. `pool` are all ingots that the player has won and not taken yet.
struct WheelDrawn {
    int32_t pool = 0, cell = 0;
};
inline constexpr Push<void(WheelDrawn)> wheelWasTurned{800606};
