#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t(int32_t buys)> inspireFighters{102207};
