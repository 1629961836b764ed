#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> s_buyRichangnum{"s_buyRichangnum"};
inline constexpr EventOf<> s_richang{"s_richang"};
inline constexpr EventOf<> yijianwancheng{"yijianwancheng"};

}  // namespace Events
