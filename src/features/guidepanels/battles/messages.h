#pragma once
#include "net/Message.h"

// Buys more strength for the player's present battle. With 0 it only asks how often he has done so, which is the
// answer.
inline constexpr Command<int32_t(int32_t buys)> inspireFighters{102207};
