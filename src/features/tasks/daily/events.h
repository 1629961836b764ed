#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr CommandOf<void()> s_buyRichangnum{"s_buyRichangnum", 101604};  // buys another daily task for today
inline constexpr EventOf<> s_richang{"s_richang"};                              // asks the server for the daily task
inline constexpr CommandOf<void()> yijianwancheng{"yijianwancheng", 101606};    // pays to finish the daily task at once

}  // namespace Events
