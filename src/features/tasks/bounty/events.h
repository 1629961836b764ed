#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> upforgeequiplvlshua{"upforgeequiplvlshua"};

}  // namespace Events
