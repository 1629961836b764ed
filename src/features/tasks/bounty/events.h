#pragma once
#include "base/event.h"

namespace Events {

// Asks the server to replace the bounties that are offered to the player by new ones.
inline constexpr CommandOf<void()> upforgeequiplvlshua{"upforgeequiplvlshua", 101605};

}  // namespace Events
