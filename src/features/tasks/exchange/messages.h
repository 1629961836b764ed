#pragma once
#include <cstdint>

struct ExchangeCount {          // 500314
    int32_t npc = 0, done = 0;  // today
};
