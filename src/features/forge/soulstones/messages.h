#pragma once
#include <cstdint>

struct WornStone {  // 500311, 500312
    int32_t seq = 0, cid = 0;
};
