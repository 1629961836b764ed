#pragma once
#include "base/event.h"
#include "gamedata/OwnSlot.h"

#include <optional>

struct WornStone;

namespace Events {

inline constexpr EventOf<std::shared_ptr<PropsVO>> s_baoshichange{"s_baoshichange"};
inline constexpr EventOf<std::optional<int32_t>> r_baoshishanguan{"r_baoshishanguan"};  // where a stone was set in
inline constexpr EventOf<int32_t, OwnSlot, int32_t, std::optional<int32_t>> s_hunshiadd{"s_hunshiadd"};
inline constexpr CommandOf<WornStone(OwnSlot)> s_hunshiup{"s_hunshiup", 100312};
inline constexpr EventOf<bool> s_qianghuang{"s_qianghuang"};  // on
inline constexpr EventOf<std::optional<int32_t>> SHOW_UP_EFF_FOR_HUNSHI{
    "SHOW_UP_EFF_FOR_HUNSHI"};  // where one has risen

}  // namespace Events
