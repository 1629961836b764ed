#pragma once
#include "net/Message.h"

// The player has completed a set. `kind` is 1 for the divine outfit, 2 for awakened pieces and 3 for holy spirits.
// `set` is the id of the set, or for holy spirits the level that all of them have reached.
inline constexpr Push<void(int32_t kind, int32_t set)> setCompleted{800310};
