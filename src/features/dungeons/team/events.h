#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct OwnPlace;
struct RankedTeam;

namespace Events {

inline constexpr EventOf<OwnPlace, std::vector<RankedTeam>, int32_t> r_teamfuben_paimingInfo{
    "r_teamfuben_paimingInfo"};  // dungeon
inline constexpr EventOf<> sangshiuptate{"sangshiuptate"};
// id, state, join
inline constexpr EventOf<int32_t, int32_t, int32_t> teamfuben_baomingOrStateOrJion{"teamfuben_baomingOrStateOrJion"};
inline constexpr CommandOf<void(int32_t)> teamfuben_baomingSingleGoto{"teamfuben_baomingSingleGoto", 100527};
inline constexpr EventOf<int32_t, std::optional<int32_t>> teamfubenover_info{"teamfubenover_info"};  // isWon, seconds
inline constexpr EventOf<int32_t> upteamfuben_pipeistate{"upteamfuben_pipeistate"};

}  // namespace Events
