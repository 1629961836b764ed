#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

struct DungeonState;

namespace Events {

inline constexpr EventOf<int32_t> FuBenIntoInfo{"FuBenIntoInfo"};                      // id
inline constexpr EventOf<int32_t> funbenOver{"funbenOver"};                            // id
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_buydupnum{"s_buydupnum"};  // id, count
inline constexpr CommandOf<void()> s_exitfuben{"s_exitfuben", 102104};
inline constexpr CommandOf<void(int32_t, int32_t)> s_getfubenawad{"s_getfubenawad", 102119};
inline constexpr CommandOf<DungeonState(int32_t)> s_getfubennum{"s_getfubennum", 102105};
inline constexpr CommandOf<void(int32_t id, int32_t type)> s_saodang{"s_saodang", 102116};
inline constexpr EventOf<int32_t> s_stopfuben{"s_stopfuben"};
inline constexpr EventOf<int32_t, int32_t> updatebossstate{"updatebossstate"};  // boss, 1 as long as it lives

}  // namespace Events
