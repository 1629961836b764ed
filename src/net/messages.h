#pragma once
#include "net/Message.h"

inline constexpr Command<void(int64_t id)> enterSceneServer{100018};  // with the id of the player's character
inline constexpr Command<void()> heartbeat{999999};
// The server's time in seconds stands in the head of this message, in the place of the result.
inline constexpr Push<void()> heartbeatAnswer{999998};
