#pragma once
#include "base/event.h"

namespace Events {

inline constexpr CommandOf<void()> upforgeequiplvlshua{"upforgeequiplvlshua", 101605};

}  // namespace Events
