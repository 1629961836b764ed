#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>

struct WornStone {
    int32_t seq = 0, cid = 0;
};
inline constexpr Command<WornStone(int32_t position, OwnSlot wanted, int32_t slot)> inlaySoulStone{100311};

inline constexpr Command<void(OwnSlot seq)> removeSoulStone{100313};
