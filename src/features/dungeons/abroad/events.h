#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct AbroadRanked;
struct AbroadRanking;
struct AbroadRankingAsk;
struct TowerState;

namespace Events {

inline constexpr EventOf<> kuafu_saodang_updata{"kuafu_saodang_updata"};
inline constexpr CommandOf<void()> send_kuafutongtian_Exit{"send_kuafutongtian_Exit", 103107};
inline constexpr CommandOf<TowerState()> send_kuafutongtian_info{"send_kuafutongtian_info", 103105};
inline constexpr CommandOf<void(int32_t)> send_kuafutongtian_Join{"send_kuafutongtian_Join", 103106};
inline constexpr EventOf<int32_t> send_kuafutongtian_next{"send_kuafutongtian_next"};  // leaves this floor for the next
using AskAbroadRanking = AbroadRanking(AbroadRankingAsk);
inline constexpr CommandOf<AskAbroadRanking> send_kuafutongtian_RankInfo{"send_kuafutongtian_RankInfo", 100967};
inline constexpr CommandOf<void(int32_t)> send_kuafutongtian_saodang{"send_kuafutongtian_saodang", 103116};
inline constexpr EventOf<> send_kuatong_tongguan{"send_kuatong_tongguan"};
inline constexpr EventOf<> send_tongtianta_taskinfo{"send_tongtianta_taskinfo"};
// A part of the ranking: its rows, the length of the whole ranking, and what was asked for.
inline constexpr EventOf<std::vector<AbroadRanked>, int32_t, AbroadRankingAsk> updatakuafu_tongrank_info{
    "updatakuafu_tongrank_info"};
// A part of the ranking, filled up with empty places. The values are its rows, the length of the whole ranking, the
// player's own place, whether the ranking is empty, and what was asked for.
inline constexpr EventOf<std::vector<AbroadRanked>, int32_t, int32_t, bool, AbroadRankingAsk>
    updatakuafu_tongrank_info2{"updatakuafu_tongrank_info2"};
inline constexpr EventOf<> upkuafu_tongtian_info{"upkuafu_tongtian_info"};

}  // namespace Events
