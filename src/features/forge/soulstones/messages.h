#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>

// An inlaid gem: the number of its slot among all items, and its kind.
struct WornStone {
    int32_t seq = 0, cid = 0;
};
// Inlays a gem in a part of the body. `position` is the part from 1. `slot` is 7 for the gem slot that takes all kinds,
// and 0 for the others, which the server finds by the kind.
inline constexpr Command<WornStone(int32_t position, OwnSlot wanted, int32_t slot)> inlaySoulStone{100311};

inline constexpr Command<void(OwnSlot seq)> removeSoulStone{100313};
