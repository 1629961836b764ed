#pragma once
#include "base/event.h"

#include <cstdint>
#include <optional>
#include <vector>

struct OwnPlace;
struct RankedTeam;

namespace Events {

// The ranking of a team dungeon. The values are the player's own place, the teams, and the id of the dungeon.
inline constexpr EventOf<OwnPlace, std::vector<RankedTeam>, int32_t> r_teamfuben_paimingInfo{"r_teamfuben_paimingInfo"};
inline constexpr EventOf<> sangshiuptate{"sangshiuptate"};
// Signs the player up for a dungeon. The values are the fields of TeamSignUp.
inline constexpr EventOf<int32_t, int32_t, int32_t> teamfuben_baomingOrStateOrJion{"teamfuben_baomingOrStateOrJion"};
inline constexpr CommandOf<void(int32_t)> teamfuben_baomingSingleGoto{"teamfuben_baomingSingleGoto", 100527};
// The fight in a team dungeon is over. The values are 1 for a victory, and the seconds that were left.
inline constexpr EventOf<int32_t, std::optional<int32_t>> teamfubenover_info{"teamfubenover_info"};
inline constexpr EventOf<int32_t> upteamfuben_pipeistate{"upteamfuben_pipeistate"};  // 1 while the player waits

}  // namespace Events
