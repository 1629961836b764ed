/*
 * Declares events for the activities after a server merge; XinHeFuView passes return_hefuawarddata
 * to its ActivityWindow.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t, int32_t, bool> return_hefuawarddata{"return_hefuawarddata"};

// For scripts.
inline constexpr EventOf<> return_hefuxinlist{"return_hefuxinlist"};

}  // namespace Events
