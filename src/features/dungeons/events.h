#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

struct DungeonState;

namespace Events {

inline constexpr EventOf<int32_t> FuBenIntoInfo{"FuBenIntoInfo"};  // the record of this dungeon has changed
inline constexpr EventOf<int32_t> funbenOver{"funbenOver"};        // this dungeon is finished
// Buys entries to a dungeon. The values are its id and the number of entries, which is 1 if it is missing.
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_buydupnum{"s_buydupnum"};
inline constexpr CommandOf<void()> s_exitfuben{"s_exitfuben", 102104};
inline constexpr CommandOf<void(int32_t, int32_t)> s_getfubenawad{"s_getfubenawad", 102119};
inline constexpr CommandOf<DungeonState(int32_t)> s_getfubennum{"s_getfubennum", 102105};
inline constexpr CommandOf<void(int32_t id, int32_t type)> s_saodang{"s_saodang", 102116};
inline constexpr EventOf<int32_t> s_stopfuben{"s_stopfuben"};
inline constexpr EventOf<int32_t, int32_t> updatebossstate{"updatebossstate"};  // a boss, and 1 while it is alive

}  // namespace Events
