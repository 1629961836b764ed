#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct TeamMember {  // a list of them begins with the leader
    int64_t id = 0;
    std::string nickname;
    int32_t lvl = 0, gender = 0, faction = 0;
    int64_t hp = 0, maxhp = 0;
    int32_t trangeLvl = 0, zhandou = 0;  // rebirths and combat power
    int32_t sceneId = 0;
    int16_t px = 0, py = 0;
};
inline constexpr Push<void(std::vector<TeamMember>)> newTeam{800201};
inline constexpr Push<void(TeamMember)> teammateCame{800206};

struct TeamAims {  // what the team is for, and the combat power that it asks for
    int32_t ptype = 0, zhandou = 0;
};
inline constexpr Push<void(TeamAims)> newTeamAims{800209};

struct TeamLeft {
    int32_t reserved = 0;
    int64_t id = 0, leader = 0;
};
inline constexpr Push<void(TeamLeft)> teammateLeft{800205};

struct NearTeam {
    int64_t id = 0;  // of its leader
    int32_t pnums = 0, ptype = 0, zhandou = 0;
};
struct TeamApplicant {
    int64_t id = 0;
    std::string name;
    int32_t lvl = 0, faction = 0, secen = 0;
};

inline constexpr Command<void(int64_t id)> refuseApplicant{100509};
// The client has no use for these two.
inline constexpr Push<void()> unusedTeamAnswer{500512}, unusedTeamNews{800210};
inline constexpr Push<void()> teamEnded{800202};
inline constexpr Push<void()> putOutOfTeam{800203};
inline constexpr Push<void(int64_t id)> newTeamLeader{800204};
inline constexpr Push<void(int64_t id, std::string name)> invitedToTeam{800207};
inline constexpr Push<void(int64_t id, std::string name)> teamApplicantCame{800208};
inline constexpr Push<void(int32_t wasApplication, std::string name)> teamRefused{800211};
inline constexpr Push<void()> applicantsWait{800212};
