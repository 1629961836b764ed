#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> dartGenSui{"dartGenSui"};
inline constexpr EventOf<> r_renwuChargeDartData{"r_renwuChargeDartData"};
inline constexpr EventOf<> renwuChargeDartData{"renwuChargeDartData"};
inline constexpr CommandOf<void(int32_t)> s_awarddart{"s_awarddart", 100952};
inline constexpr CommandOf<void()> s_wudidart{"s_wudidart", 100940};
inline constexpr EventOf<> send_isclickyabiao{"send_isclickyabiao"};

// For scripts.
inline constexpr CommandOf<void()> s_baoxiandart{"s_baoxiandart", 100950};

}  // namespace Events
