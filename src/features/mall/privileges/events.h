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
// Buys the gift pack of a VIP level. The value is the level minus 1. The value -1 buys nothing: the client sends it to
// get only the answer. The answer has a number for each VIP level: 1 if the player has bought its gift pack.
inline constexpr CommandOf<std::vector<int32_t>(int32_t)> sendvip_libaoinfo{"sendvip_libaoinfo", 103207};
// The server has sent the state of the VIP levels. The first value has a number for each level: 1 if the player has
// taken its reward. The second one has the number of times that he has killed each boss, by the id of the boss.
inline constexpr EventOf<std::vector<int32_t>, std::map<int32_t, int32_t>> sendVipData{"sendVipData"};
inline constexpr EventOf<> viplibaotishi{"viplibaotishi"};

// For scripts: how many ingots the player has bought, and for each level of the privileges 1 if he has taken its
// reward.
inline constexpr EventOf<int32_t, std::vector<int32_t>> updateTeQuanData{"updateTeQuanData"};

}  // namespace Events
