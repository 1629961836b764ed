#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> s_wakuangsell{"s_wakuangsell"};

}  // namespace Events
