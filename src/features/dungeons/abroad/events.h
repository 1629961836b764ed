#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct AbroadRanked;
struct AbroadRankingAsk;

namespace Events {

inline constexpr EventOf<> kuafu_saodang_updata{"kuafu_saodang_updata"};
inline constexpr EventOf<> send_kuafutongtian_Exit{"send_kuafutongtian_Exit"};
inline constexpr EventOf<> send_kuafutongtian_info{"send_kuafutongtian_info"};
inline constexpr EventOf<int32_t> send_kuafutongtian_Join{"send_kuafutongtian_Join"};
inline constexpr EventOf<int32_t> send_kuafutongtian_next{"send_kuafutongtian_next"};  // floor
inline constexpr EventOf<AbroadRankingAsk> send_kuafutongtian_RankInfo{"send_kuafutongtian_RankInfo"};
inline constexpr EventOf<int32_t> send_kuafutongtian_saodang{"send_kuafutongtian_saodang"};
inline constexpr EventOf<> send_kuatong_tongguan{"send_kuatong_tongguan"};
inline constexpr EventOf<> send_tongtianta_taskinfo{"send_tongtianta_taskinfo"};
inline constexpr EventOf<std::vector<AbroadRanked>, int32_t, AbroadRankingAsk> updatakuafu_tongrank_info{
    "updatakuafu_tongrank_info"};  // all that there are
inline constexpr EventOf<std::vector<AbroadRanked>, int32_t, int32_t, bool, AbroadRankingAsk>
    updatakuafu_tongrank_info2{"updatakuafu_tongrank_info2"};  // the same, his own place, nobody is listed
inline constexpr EventOf<> upkuafu_tongtian_info{"upkuafu_tongtian_info"};

}  // namespace Events
