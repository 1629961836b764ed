#pragma once
#include "net/Message.h"

// Buys more strength for the player's present battle if `buys` is 1. With 0 it only asks how often he has bought it.
// The answer is this number in both cases.
inline constexpr Command<int32_t(int32_t buys)> inspireFighters{102207};
