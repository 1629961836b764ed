/*
 * Names the notices that the duel windows and the shop for coins of honour listen to, and the
 * commands that they send. The template arguments fix what an event carries or a command takes.
 */
#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct BattleRanked;
struct DuelTasks;
struct OwnPlace;

namespace Events {

inline constexpr EventOf<OwnPlace, std::vector<BattleRanked>> return1v1list{"return1v1list"};
inline constexpr EventOf<> return1v1TaskData{"return1v1TaskData"};
inline constexpr CommandOf<int32_t(int32_t)> S_1V1BuyShop{"S_1V1BuyShop", 102611};
inline constexpr EventOf<> S_1V1paihangList{"S_1V1paihangList"};
inline constexpr CommandOf<DuelTasks()> S_1v1Task{"S_1v1Task", 102607};
inline constexpr CommandOf<void(int32_t task)> S_lvlAward{"S_lvlAward", 102608};
inline constexpr EventOf<> UpDateRONGYAO{"UpDateRONGYAO"};

}  // namespace Events
