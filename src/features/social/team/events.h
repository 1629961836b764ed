#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct NearTeam;
struct TeamAims;
struct TeamApplicant;

namespace Events {

// Founds a team with an aim and a required combat power. s_create_team founds one without them.
inline constexpr CommandOf<TeamAims(int32_t, int32_t)> creat_team_data{"creat_team_data", 100501};
inline constexpr CommandOf<void(int64_t)> jujue_team{"jujue_team", 100511};
// The players who want to join the player's team.
inline constexpr EventOf<std::vector<TeamApplicant>> r_team_shenqing{"r_team_shenqing"};
inline constexpr EventOf<std::vector<NearTeam>> Return_NearTeamInfo{"Return_NearTeamInfo"};
inline constexpr CommandOf<TeamAims()> s_create_team{"s_create_team", 100501};
inline constexpr CommandOf<std::vector<TeamApplicant>()> s_team_shenqing{"s_team_shenqing", 100510};
inline constexpr CommandOf<std::vector<NearTeam>()> send_near_teamInfo{"send_near_teamInfo", 100521};
inline constexpr CommandOf<void(int32_t, int32_t)> send_xiugaiTeamInfo{"send_xiugaiTeamInfo", 100520};
// Accepts an invitation (0) or an application (1) of another player.
inline constexpr CommandOf<void(int64_t, int32_t)> tong_team{"tong_team", 100508};

// For scripts.
inline constexpr CommandOf<void()> s_destroy_team{"s_destroy_team", 100502};

}  // namespace Events
