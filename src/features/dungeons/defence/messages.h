#pragma once
#include <cstdint>

struct DefenceProgress {  // 801017
    int32_t exp = 0, losses = 0, kills = 0;
};
struct DefenceOver {  // 801016
    int32_t kills = 0, exp = 0, reserved = 0;
};
