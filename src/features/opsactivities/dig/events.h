#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> send_tanbao_huanxinfo{"send_tanbao_huanxinfo"};
inline constexpr EventOf<> waBaoChange{"waBaoChange"};
inline constexpr EventOf<int32_t, int32_t> dugByAll{"dugByAll"};  // dug, needed

}  // namespace Events
