#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr CommandOf<void()> s_buyRichangnum{"s_buyRichangnum", 101604};
inline constexpr EventOf<> s_richang{"s_richang"};
inline constexpr CommandOf<void()> yijianwancheng{"yijianwancheng", 101606};

}  // namespace Events
