#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr CommandOf<void(int32_t id)> sendzuoshangdata{"sendzuoshangdata", 102953};  // claims a goal's reward
inline constexpr EventOf<> updateZuoShangTiShi{"updateZuoShangTiShi"};                      // the goals have changed

// For scripts.
inline constexpr EventOf<> getherodata{"getherodata"};  // draws the bar anew
inline constexpr EventOf<> jihuochibangdata{"jihuochibangdata"};
inline constexpr EventOf<> jihuoguanzhi{"jihuoguanzhi"};
inline constexpr EventOf<int32_t> jihuoshengludata{"jihuoshengludata"};  // goal
inline constexpr EventOf<> jihuoshengwang{"jihuoshengwang"};
inline constexpr EventOf<> up_supervippoint{"up_supervippoint"};
inline constexpr EventOf<bool> showtequanbtn{"showtequanbtn"};

}  // namespace Events
