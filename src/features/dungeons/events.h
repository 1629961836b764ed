#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>

namespace Events {

inline constexpr EventOf<int32_t> FuBenIntoInfo{"FuBenIntoInfo"};                      // id
inline constexpr EventOf<int32_t> funbenOver{"funbenOver"};                            // id
inline constexpr EventOf<int32_t, std::optional<int32_t>> s_buydupnum{"s_buydupnum"};  // id, count
inline constexpr EventOf<> s_exitfuben{"s_exitfuben"};
inline constexpr EventOf<int32_t, int32_t> s_getfubenawad{"s_getfubenawad"};
inline constexpr EventOf<int32_t> s_getfubennum{"s_getfubennum"};
inline constexpr EventOf<int32_t, int32_t> s_saodang{"s_saodang"};  // id, type
inline constexpr EventOf<int32_t> s_stopfuben{"s_stopfuben"};
inline constexpr EventOf<int32_t, int32_t> updatebossstate{"updatebossstate"};  // boss, 1 as long as it lives

}  // namespace Events
