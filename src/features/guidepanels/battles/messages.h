#pragma once
#include "net/Message.h"

// Buys more strength for the player's present battle if `buys` is 1. With 0 nothing is bought. The answer is how often
// the player has bought strength in this battle.
inline constexpr Command<int32_t(int32_t buys)> inspireFighters{102207};
