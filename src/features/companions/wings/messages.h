#pragma once
#include <cstdint>

struct WingTrained {  // 501113
    int32_t id = 0, lucky = 0;
    int32_t isMore = 0;  // the step brought more than usual
};
