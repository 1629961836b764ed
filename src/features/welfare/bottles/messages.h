#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

inline constexpr Command<void(OwnSlot slot, int32_t mode, int32_t kind)> useBottle{102255};
