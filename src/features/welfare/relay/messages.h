#pragma once
#include "net/Message.h"

// Claims the reward of a level.
struct LevelAward {
    int32_t id = 0, index = 0, type = 0;
};
// Claims a reward in one of three activities that only packages have. `isType`, from 1 to 3, selects the activity.
struct KindAward {
    int32_t isType = 0, type = 0, index = 0;
};

// Messages that servers send, but which the client doesn't need.
inline constexpr Push<void()> unusedAwardAnswer{501802}, unusedLevelNews{800605};
