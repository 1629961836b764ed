#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

#include <cstdint>

struct AwakenedPart {
    int32_t part = 0, lvl = 0;
};

inline constexpr Command<void(int32_t cid, OwnSlot slot, int32_t count)> makeOutfit{102302};
