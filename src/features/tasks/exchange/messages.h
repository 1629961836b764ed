#pragma once
#include "net/Message.h"

#include <cstdint>

struct ExchangeCount {
    int32_t npc = 0, done = 0;  // the number of exchanges that the player has made with this NPC today
};
// Exchanges an item of the player for `wanted`. With 0 for `wanted` nothing is exchanged, and the client only gets the
// number of exchanges.
inline constexpr Command<ExchangeCount(int32_t npc, int32_t wanted)> exchangeWithNpc{100314};
