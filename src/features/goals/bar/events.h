#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr CommandOf<void(int32_t id)> sendzuoshangdata{"sendzuoshangdata", 102953};  // claims a goal's reward
inline constexpr EventOf<> updateZuoShangTiShi{"updateZuoShangTiShi"};                      // the goals have changed

// For scripts.
inline constexpr EventOf<> getherodata{"getherodata"};  // shows the next goal in the bar
// The following four events tell that the player has unlocked a feature: the wings, the official ranks, a constellation
// or the prestige.
inline constexpr EventOf<> jihuochibangdata{"jihuochibangdata"};
inline constexpr EventOf<> jihuoguanzhi{"jihuoguanzhi"};
inline constexpr EventOf<int32_t> jihuoshengludata{"jihuoshengludata"};  // the id of its goal
inline constexpr EventOf<> jihuoshengwang{"jihuoshengwang"};
inline constexpr EventOf<> up_supervippoint{"up_supervippoint"};
inline constexpr EventOf<bool> showtequanbtn{"showtequanbtn"};  // whether the button of the privileges is shown

}  // namespace Events
