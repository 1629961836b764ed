#pragma once
#include "net/Message.h"

#include <cstdint>

struct ExchangeCount {
    int32_t npc = 0, done = 0;  // today
};
inline constexpr Command<ExchangeCount(int32_t npc, int32_t wanted)> exchangeAtVilla{100314};
