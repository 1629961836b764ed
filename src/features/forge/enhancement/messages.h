#pragma once
#include <cstdint>

struct Enhanced {  // 501125
    int32_t ok = 0, type = 0, part = 0, lvl = 0;
};
