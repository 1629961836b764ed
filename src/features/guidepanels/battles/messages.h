#pragma once
#include "net/Message.h"

// Buys more strength for the player's present battle if `buys` is 1. With 0 it only asks how often he has bought it. In
// both cases the answer is how often he has bought it.
inline constexpr Command<int32_t(int32_t buys)> inspireFighters{102207};
