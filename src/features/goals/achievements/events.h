#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> r_chengjiudata{"r_chengjiudata"};                      // the achievements have changed
inline constexpr EventOf<> refreshAchievementFinish{"refreshAchievementFinish"};  // the points have changed
inline constexpr EventOf<> updatexunzhang{"updatexunzhang"};                      // the player has got another medal

}  // namespace Events
