#pragma once
#include "features/companions/hero/messages.h"
#include "net/Message.h"

#include <cstdint>

struct WingTrained {
    int32_t id = 0, lucky = 0;
    int32_t isMore = 0;  // the step brought more than usual
};
inline constexpr Command<WingTrained()> raiseWings{101113};

inline constexpr Command<HeroWing(int32_t isAuto)> trainHeroWings{100620};
inline constexpr Command<int32_t()> askWings{101112};
