/*
 * Declares the commands and events that link the ruins' page with TesKelYiJiControls. A command
 * carries the message number that the control also passes to request(), so the two must change
 * together. The events carry only a name and the types of their arguments, which handlers have to
 * match.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct DungeonCount;
struct RuinsFind;

namespace Events {

inline constexpr CommandOf<int32_t()> send_teskelxueji_lvl{"send_teskelxueji_lvl", 101148};
inline constexpr CommandOf<int32_t()> send_teskelxueji_shengji{"send_teskelxueji_shengji", 101149};
inline constexpr CommandOf<std::vector<RuinsFind>()> send_teskelyiji_jiluinfo{"send_teskelyiji_jiluinfo", 102618};
inline constexpr CommandOf<std::vector<DungeonCount>()> send_teskelyijifuben_info{"send_teskelyijifuben_info", 102111};
inline constexpr EventOf<int32_t> teskelyijifuben_over{"teskelyijifuben_over"};      // id
inline constexpr EventOf<int32_t> updata_teskelxue_level{"updata_teskelxue_level"};  // level
inline constexpr EventOf<std::vector<RuinsFind>> updata_teskelyiji_jiluinfo{"updata_teskelyiji_jiluinfo"};
inline constexpr EventOf<> updata_teskelyijifuben_info{"updata_teskelyijifuben_info"};

}  // namespace Events
