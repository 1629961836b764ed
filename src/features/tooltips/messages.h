#pragma once
#include "net/Message.h"

// The player has completed a set. `kind` is a Type of TaoZhuangActivated.cpp.
inline constexpr Push<void(int32_t kind, int32_t set)> setCompleted{800310};
