#pragma once
#include <cstdint>

struct WingTrained {  // 501113
    int32_t id, lucky;
    int32_t isMore;  // the step brought more than usual
};
