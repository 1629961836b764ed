#pragma once
#include "net/Message.h"

#include <cstdint>

// The result of trying to enhance a part. `ok` is 0 if the try has failed. `type` is 0 for a part of the player, and 1
// for a part of his hero.
struct Enhanced {
    int32_t ok = 0, type = 0, part = 0, lvl = 0;
};
inline constexpr Command<Enhanced(int32_t part, int32_t type, int32_t ofHero)> enhancePart{101125};
