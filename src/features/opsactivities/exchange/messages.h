#pragma once
#include "net/Message.h"

#include <cstdint>

// How often the player has exchanged equipment for this part of the body.
struct PartExchanges {
    int32_t part = 0, count = 0;
};
inline constexpr Command<std::vector<PartExchanges>()> listPartExchanges{102304};

// Exchanges a piece of equipment.
inline constexpr Command<void(int32_t cid)> exchangeParts{102305};
