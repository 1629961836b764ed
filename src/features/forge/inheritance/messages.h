#pragma once
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

// Commands that transfer the improvements of a piece of equipment to the part of the body where it is worn.
inline constexpr Command<void(OwnSlot seq, int32_t part)> inheritWashing{100269};
inline constexpr Command<void(OwnSlot seq, int32_t part)> inheritAwakening{101114};
