#pragma once
#include "base/Hook.h"

#include <cstdint>

// Returns the level to which the player has refined one of his special rings.
inline Hook<int32_t(int32_t ring)> ringLevel{"ringLevel"};
