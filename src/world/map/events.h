#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> mafangmidata{"mafangmidata"};  // floor
inline constexpr EventOf<> removeserveralert{"removeserveralert"};
inline constexpr CommandOf<void()> s_exit_team{"s_exit_team", 100503};
inline constexpr EventOf<int32_t> setmaxmapscid{"setmaxmapscid"};

}  // namespace Events
