#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct RuinsFind;

namespace Events {

inline constexpr EventOf<> send_teskelxueji_lvl{"send_teskelxueji_lvl"};
inline constexpr EventOf<> send_teskelxueji_shengji{"send_teskelxueji_shengji"};
inline constexpr EventOf<> send_teskelyiji_jiluinfo{"send_teskelyiji_jiluinfo"};
inline constexpr EventOf<> send_teskelyijifuben_info{"send_teskelyijifuben_info"};
inline constexpr EventOf<int32_t> teskelyijifuben_over{"teskelyijifuben_over"};      // id
inline constexpr EventOf<int32_t> updata_teskelxue_level{"updata_teskelxue_level"};  // level
inline constexpr EventOf<std::vector<RuinsFind>> updata_teskelyiji_jiluinfo{"updata_teskelyiji_jiluinfo"};
inline constexpr EventOf<> updata_teskelyijifuben_info{"updata_teskelyijifuben_info"};

}  // namespace Events
