#pragma once
#include "base/event.h"

#include <cstdint>

struct DigState;

namespace Events {

inline constexpr CommandOf<DigState()> send_tanbao_huanxinfo{"send_tanbao_huanxinfo", 101405};
inline constexpr EventOf<> waBaoChange{"waBaoChange"};
// The hunts since the last prize, and the hunts that a prize needs.
inline constexpr EventOf<int32_t, int32_t> dugByAll{"dugByAll"};

}  // namespace Events
