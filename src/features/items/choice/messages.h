#pragma once
#include <cstdint>

struct ChosenReward {  // 103203
    int32_t seq = 0, index = 0, count = 0;
};
