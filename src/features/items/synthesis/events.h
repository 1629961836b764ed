#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> r_dhuihuan{"r_dhuihuan"};
inline constexpr EventOf<int32_t, int32_t, int32_t> s_reghc{"s_reghc"};

}  // namespace Events
