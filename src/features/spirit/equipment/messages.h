#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t(int32_t part, int32_t)> raiseSpiritStar{101133};
