#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> S_WeiMingData{"S_WeiMingData"};
inline constexpr EventOf<> s_gongxunaward{"s_gongxunaward"};
inline constexpr EventOf<> Shengwang{"Shengwang"};
inline constexpr EventOf<> up_gongxundata{"up_gongxundata"};
inline constexpr EventOf<> upshengwangdata{"upshengwangdata"};

}  // namespace Events
