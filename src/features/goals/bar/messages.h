#pragma once
#include "net/Message.h"

#include <cstdint>

struct ReachedGoal {
    int32_t id = 0, isL = 0;  // 1 once it was reached and taken
};
inline constexpr Command<std::vector<ReachedGoal>()> listGoals{102951};
