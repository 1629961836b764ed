#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<int32_t> mafangmidata{"mafangmidata"};         // the player has cleared this floor of the maze
inline constexpr EventOf<> removeserveralert{"removeserveralert"};      // the connection is back: close the warning
inline constexpr CommandOf<void()> s_exit_team{"s_exit_team", 100503};  // leave the team
inline constexpr EventOf<int32_t> setmaxmapscid{"setmaxmapscid"};  // the scene is ready, also after a lost connection

}  // namespace Events
