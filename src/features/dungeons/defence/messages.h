#pragma once
#include <cstdint>

struct DefenceProgress {  // 801017
    int32_t exp, losses, kills;
};
struct DefenceOver {  // 801016
    int32_t kills, exp, reserved;
};
