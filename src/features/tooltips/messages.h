#pragma once
#include "net/Message.h"

inline constexpr Push<void(int32_t kind, int32_t set)> setCompleted{800310};
