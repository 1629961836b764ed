#pragma once
#include <cstdint>

struct ChosenReward {  // 103203
    int32_t seq, index, count;
};
