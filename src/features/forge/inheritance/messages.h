#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

inline constexpr Command<void(OwnSlot seq, int32_t part)> inheritWashing{100269};
inline constexpr Command<void(OwnSlot seq, int32_t part)> inheritAwakening{101114};
