#pragma once
#include "base/event.h"

#include <cstdint>
#include <map>
#include <vector>

struct PrivilegeStates;

namespace Events {

inline constexpr EventOf<int32_t> s_getVipAward{"s_getVipAward"};  // takes the reward of this VIP level
inline constexpr CommandOf<void()> s_tequanaward{"s_tequanaward", 100327};
inline constexpr CommandOf<PrivilegeStates()> s_tequandata{"s_tequandata", 100326};
// Buys the gift pack of a VIP level, counted from 0, or buys nothing with -1. The answer has 1 for each bought pack.
inline constexpr CommandOf<std::vector<int32_t>(int32_t)> sendvip_libaoinfo{"sendvip_libaoinfo", 103207};
inline constexpr EventOf<std::vector<int32_t>, std::map<int32_t, int32_t>> sendVipData{"sendVipData"};  // taken, kills
inline constexpr EventOf<> viplibaotishi{"viplibaotishi"};

// For scripts.
inline constexpr EventOf<int32_t, std::vector<int32_t>> updateTeQuanData{"updateTeQuanData"};  // total, taken

}  // namespace Events
