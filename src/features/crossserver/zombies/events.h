#pragma once
#include "base/event.h"

struct BattleRanking;

namespace Events {

inline constexpr EventOf<BattleRanking> returnsangshilist{"returnsangshilist"};

}  // namespace Events
