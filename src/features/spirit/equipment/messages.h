#pragma once
#include "net/Message.h"

// Gives the worn spirit of a part another star. The answer is 1 if that has succeeded.
inline constexpr Command<int32_t(int32_t part, int32_t)> raiseSpiritStar{101133};
