#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

// Drinks a bottle. `kind` is the type of the item.
inline constexpr Command<void(OwnSlot slot, int32_t mode, int32_t kind)> useBottle{102255};
