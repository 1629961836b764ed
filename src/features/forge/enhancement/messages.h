#pragma once
#include "net/Message.h"

#include <cstdint>

struct Enhanced {
    int32_t ok = 0, type = 0, part = 0, lvl = 0;
};
inline constexpr Command<Enhanced(int32_t part, int32_t type, int32_t ofHero)> enhancePart{101125};
