#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t()> beReborn{100108};
inline constexpr Command<void()> exchangeForRebirth{100109};
