#pragma once
#include <cstdint>

struct Enhanced {  // 501125
    int32_t ok, type, part, lvl;
};
