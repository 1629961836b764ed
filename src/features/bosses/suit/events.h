/*
 * Declares the command that asks for the player's suit points, and the events that announce new
 * points, levels and activation.
 */
#pragma once
#include "base/event.h"

#include <cstdint>

namespace Events {

inline constexpr EventOf<> JIHUOSHENSHI{"JIHUOSHENSHI"};
inline constexpr EventOf<> s_uplevel_sucess{"s_uplevel_sucess"};
inline constexpr CommandOf<int32_t()> s_yongzheinfo{"s_yongzheinfo", 101117};
inline constexpr EventOf<int32_t> upshengshi_jifendata{"upshengshi_jifendata"};  // points

}  // namespace Events
