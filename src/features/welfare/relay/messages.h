#pragma once
#include "net/Message.h"

struct LevelAward {
    int32_t id = 0, index = 0, type = 0;
};
struct KindAward {
    int32_t isType = 0, type = 0, index = 0;
};

// The client has no use for these two.
inline constexpr Push<void()> unusedAwardAnswer{501802}, unusedLevelNews{800605};
