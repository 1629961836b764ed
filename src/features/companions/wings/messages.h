#pragma once
#include "features/companions/hero/messages.h"
#include "net/Message.h"

#include <cstdint>

// The wings after a step of training: their kind, and their blessing, which are the points towards the next tier.
struct WingTrained {
    int32_t id = 0, lucky = 0;
    int32_t isMore = 0;  // 1 if the step has brought more blessing than usual
};
inline constexpr Command<WingTrained()> raiseWings{101113};

inline constexpr Command<HeroWing(int32_t isAuto)> trainHeroWings{100620};
inline constexpr Command<int32_t()> askWings{101112};  // the answer is the blessing
