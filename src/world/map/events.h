#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> mafangmidata{"mafangmidata"};  // floor
inline constexpr EventOf<> removeserveralert{"removeserveralert"};
inline constexpr EventOf<> s_exit_team{"s_exit_team"};
inline constexpr EventOf<int32_t> setmaxmapscid{"setmaxmapscid"};

}  // namespace Events
