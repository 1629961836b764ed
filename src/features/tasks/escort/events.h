#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> dartGenSui{"dartGenSui"};  // the player wants to follow his cart
// The first event asks the server for the state of the player's escort. The second one reports that the state has
// changed.
inline constexpr EventOf<> renwuChargeDartData{"renwuChargeDartData"};
inline constexpr EventOf<> r_renwuChargeDartData{"r_renwuChargeDartData"};
inline constexpr CommandOf<void(int32_t)> s_awarddart{"s_awarddart", 100952};  // claims the reward so many more times
inline constexpr CommandOf<void()> s_wudidart{"s_wudidart", 100940};           // protects the cart for a minute
inline constexpr EventOf<> send_isclickyabiao{"send_isclickyabiao"};           // a new escort has begun

// For scripts.
inline constexpr CommandOf<void()> s_baoxiandart{"s_baoxiandart", 100950};  // insures the cart

}  // namespace Events
