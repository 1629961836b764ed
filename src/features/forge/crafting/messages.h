#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

inline constexpr Command<int32_t(OwnSlot seq)> refineItem{101101};  // the answer is the new level
