#pragma once
#include "net/Message.h"

inline constexpr Command<void(int64_t id)> enterSceneServer{100018};
