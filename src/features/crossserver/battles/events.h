#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

struct BattlegroundEntry;

namespace Events {

inline constexpr EventOf<std::optional<int32_t>> MobileKuaFuExitBattleground{"MobileKuaFuExitBattleground"};  // id
using EnterBattleground = BattlegroundEntry(int32_t);
inline constexpr CommandOf<EnterBattleground> MobileKuaFuIntoBattleground{"MobileKuaFuIntoBattleground", 102251};
inline constexpr EventOf<int32_t, int32_t> MobileKuaFuMate{"MobileKuaFuMate"};  // id, stage

// For scripts.
inline constexpr EventOf<> S_MateChengGongQuXiao{"S_MateChengGongQuXiao"};
inline constexpr EventOf<int32_t, int32_t> S_MobileKuaFuContinueMate{"S_MobileKuaFuContinueMate"};  // id, teamNumber
inline constexpr EventOf<> sangshiindex{"sangshiindex"};

}  // namespace Events
