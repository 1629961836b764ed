#pragma once
#include "base/event.h"

namespace Events {

inline constexpr CommandOf<Undeclared()> upforgeequiplvlshua{"upforgeequiplvlshua", 101605};

}  // namespace Events
