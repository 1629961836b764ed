#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_WeiMingData{"S_WeiMingData"};                    // redraws the window of the prestige
inline constexpr CommandOf<void()> s_gongxunaward{"s_gongxunaward", 103205};  // claims today's salary for the rank
inline constexpr CommandOf<void()> Shengwang{"Shengwang", 100146};            // raises the level of prestige
inline constexpr EventOf<> up_gongxundata{"up_gongxundata"};                  // the state of the salary has changed
inline constexpr EventOf<> upshengwangdata{"upshengwangdata"};                // the prestige has changed

}  // namespace Events
