#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_WeiMingData{"S_WeiMingData"};
inline constexpr CommandOf<void()> s_gongxunaward{"s_gongxunaward", 103205};
inline constexpr CommandOf<void()> Shengwang{"Shengwang", 100146};
inline constexpr EventOf<> up_gongxundata{"up_gongxundata"};
inline constexpr EventOf<> upshengwangdata{"upshengwangdata"};

}  // namespace Events
