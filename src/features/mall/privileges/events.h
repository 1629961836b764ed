#pragma once
#include "base/event.h"

#include <cstdint>
#include <map>
#include <vector>

namespace Events {

inline constexpr EventOf<int32_t> s_getVipAward{"s_getVipAward"};  // level
inline constexpr EventOf<> s_tequanaward{"s_tequanaward"};
inline constexpr EventOf<> s_tequandata{"s_tequandata"};
inline constexpr EventOf<int32_t> sendvip_libaoinfo{"sendvip_libaoinfo"};
inline constexpr EventOf<std::vector<int32_t>, std::map<int32_t, int32_t>> sendVipData{"sendVipData"};  // taken, kills
inline constexpr EventOf<> viplibaotishi{"viplibaotishi"};

// For scripts.
inline constexpr EventOf<int32_t, std::vector<int32_t>> updateTeQuanData{"updateTeQuanData"};  // total, taken

}  // namespace Events
