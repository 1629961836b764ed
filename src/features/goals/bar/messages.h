#pragma once
#include <cstdint>

struct GoalState {
    int32_t id, isL;  // 1 once it was reached and taken
};
