#pragma once
#include "base/event.h"

namespace Events {

inline constexpr CommandOf<> upforgeequiplvlshua{"upforgeequiplvlshua", 101605};

}  // namespace Events
