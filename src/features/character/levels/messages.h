#pragma once
#include "net/Message.h"

inline constexpr Command<int32_t(int32_t isOver, int32_t unused)> askBonfire{101811};
