#pragma once
#include "net/Message.h"

#include <cstdint>

// A goal whose feature the player can unlock. `isL` is 1 when he has unlocked it.
struct ReachedGoal {
    int32_t id = 0, isL = 0;
};
inline constexpr Command<std::vector<ReachedGoal>()> listGoals{102951};
