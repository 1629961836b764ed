#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

struct BattlegroundEntry;

namespace Events {

// Leaves a battleground: the one with this id, or the present one if it is 0 or missing.
inline constexpr EventOf<std::optional<int32_t>> MobileKuaFuExitBattleground{"MobileKuaFuExitBattleground"};
// Enters a battleground, by its id.
using EnterBattleground = BattlegroundEntry(int32_t);
inline constexpr CommandOf<EnterBattleground> MobileKuaFuIntoBattleground{"MobileKuaFuIntoBattleground", 102251};
// Signs the player up for a match on a battleground. Its values are the id, and 1 to sign up or 0 to cancel.
inline constexpr EventOf<int32_t, int32_t> MobileKuaFuMate{"MobileKuaFuMate"};

// For scripts.
inline constexpr EventOf<> S_MateChengGongQuXiao{"S_MateChengGongQuXiao"};
inline constexpr EventOf<int32_t, int32_t> S_MobileKuaFuContinueMate{"S_MobileKuaFuContinueMate"};  // id, teamNumber
inline constexpr EventOf<> sangshiindex{"sangshiindex"};

}  // namespace Events
