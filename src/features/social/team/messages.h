#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// A member of the player's team. In a list of members the leader comes first.
struct TeamMember {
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

struct TeamAims {
    int32_t ptype = 0;    // the aim of the team: an entry of the text 1924, such as "dungeons"
    int32_t zhandou = 0;  // the combat power that a player needs to join
};
inline constexpr Push<void(TeamAims)> newTeamAims{800209};

struct TeamLeft {
    int32_t reserved = 0;
    int64_t id = 0, leader = 0;  // the member who has left, and who leads the team now
};
inline constexpr Push<void(TeamLeft)> teammateLeft{800205};

// A team whose leader is near the player.
struct NearTeam {
    int64_t id = 0;                  // of its leader
    int32_t pnums = 0;               // the number of its members
    int32_t ptype = 0, zhandou = 0;  // see TeamAims
};
// A player who wants to join the player's team.
struct TeamApplicant {
    int64_t id = 0;
    std::string name;
    int32_t lvl = 0, faction = 0, secen = 0;
};

inline constexpr Command<void(int64_t id)> refuseApplicant{100509};
// The server sends these two messages, but the client doesn't need them.
inline constexpr Push<void()> unusedTeamAnswer{500512}, unusedTeamNews{800210};
inline constexpr Push<void()> teamFounded{800202};  // by the player, who is its only member
inline constexpr Push<void()> putOutOfTeam{800203};
inline constexpr Push<void(int64_t id)> newTeamLeader{800204};
inline constexpr Push<void(int64_t id, std::string name)> invitedToTeam{800207};
inline constexpr Push<void(int64_t id, std::string name)> teamApplicantCame{800208};
inline constexpr Push<void(int32_t wasApplication, std::string name)> teamRefused{800211};
inline constexpr Push<void()> applicantsWait{800212};  // more than one player has applied to the player's team
