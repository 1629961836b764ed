/*
 * Declares an event that carries one OwnPlace and a list of BattleRanked, both only
 * forward-declared here.
 */
#pragma once
#include "base/event.h"

#include <vector>

struct BattleRanked;
struct OwnPlace;

namespace Events {

inline constexpr EventOf<OwnPlace, std::vector<BattleRanked>> returnsangshilist{"returnsangshilist"};

}  // namespace Events
