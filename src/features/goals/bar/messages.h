#pragma once
#include <cstdint>

struct ReachedGoal {
    int32_t id = 0, isL = 0;  // 1 once it was reached and taken
};
