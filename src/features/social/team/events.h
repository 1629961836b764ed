#pragma once
#include "base/event.h"

#include <cstdint>
#include <vector>

struct NearTeam;
struct TeamApplicant;

namespace Events {

inline constexpr EventOf<int32_t, int32_t> creat_team_data{"creat_team_data"};
inline constexpr EventOf<int64_t> jujue_team{"jujue_team"};
inline constexpr EventOf<std::vector<TeamApplicant>> r_team_shenqing{"r_team_shenqing"};
inline constexpr EventOf<std::vector<NearTeam>> Return_NearTeamInfo{"Return_NearTeamInfo"};
inline constexpr EventOf<> s_create_team{"s_create_team"};
inline constexpr EventOf<> s_team_shenqing{"s_team_shenqing"};
inline constexpr EventOf<> send_near_teamInfo{"send_near_teamInfo"};
inline constexpr EventOf<int32_t, int32_t> send_xiugaiTeamInfo{"send_xiugaiTeamInfo"};
inline constexpr EventOf<int64_t, int32_t> tong_team{"tong_team"};

// For scripts.
inline constexpr EventOf<> s_destroy_team{"s_destroy_team"};

}  // namespace Events
