#pragma once
#include "base/event.h"

namespace Events {

// Replaces the bounties on the board by new ones.
inline constexpr CommandOf<void()> upforgeequiplvlshua{"upforgeequiplvlshua", 101605};

}  // namespace Events
