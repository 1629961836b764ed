#pragma once
#include "net/Message.h"

inline constexpr Command<void(int64_t id)> enterSceneServer{100018};
inline constexpr Command<void()> heartbeat{999999};
inline constexpr Push<void()> heartbeatAnswer{999998};  // the result's place in its head has the server's clock
