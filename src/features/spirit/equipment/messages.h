#pragma once
#include "net/Message.h"

// Tries to give the spirit that the player wears on `part` another star. The answer is 1 if that has succeeded.
// `unused` is a number that only scripts set, and that the server ignores.
inline constexpr Command<int32_t(int32_t part, int32_t unused)> raiseSpiritStar{101133};
