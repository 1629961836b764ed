#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<> s_gongxunaward{"s_gongxunaward"};
inline constexpr EventOf<> Shengwang{"Shengwang"};

}  // namespace Events
