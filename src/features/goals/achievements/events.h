#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> r_chengjiudata{"r_chengjiudata"};
inline constexpr EventOf<> refreshAchievementFinish{"refreshAchievementFinish"};
inline constexpr EventOf<> updatexunzhang{"updatexunzhang"};

}  // namespace Events
