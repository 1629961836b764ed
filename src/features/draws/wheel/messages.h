#pragma once
#include <cstdint>

struct WheelDrawn {  // 800606
    int32_t pool = 0, cell = 0;
};
