#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>

// The level to which the player has awakened a part of the divine outfit.
struct AwakenedPart {
    int32_t part = 0, lvl = 0;
};

// Makes a piece of the kind `cid`. The piece in `slot` is used up for it; an empty slot stands for none. `count` is
// only used by the shop, where the player exchanges materials for several pieces.
inline constexpr Command<void(int32_t cid, OwnSlot slot, int32_t count)> makeOutfit{102302};
