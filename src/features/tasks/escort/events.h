#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> dartGenSui{"dartGenSui"};
inline constexpr EventOf<> r_renwuChargeDartData{"r_renwuChargeDartData"};
inline constexpr EventOf<> renwuChargeDartData{"renwuChargeDartData"};
inline constexpr EventOf<int32_t> s_awarddart{"s_awarddart"};
inline constexpr EventOf<> s_wudidart{"s_wudidart"};
inline constexpr EventOf<> send_isclickyabiao{"send_isclickyabiao"};

// For scripts.
inline constexpr EventOf<> s_baoxiandart{"s_baoxiandart"};

}  // namespace Events
