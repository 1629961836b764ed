#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t()> beReborn{100108};         // the answer is the new number of rebirths
inline constexpr Command<void()> exchangeForRebirth{100109};  // gives up some levels of the player for rebirth pills
