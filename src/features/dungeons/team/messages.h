#pragma once
#include "features/crossserver/battles/messages.h"
#include "net/Message.h"

struct TeamSignUp {
    int32_t id = 0;
    int32_t state = 0;  // 1 to sign up, 0 to cancel that
    int32_t join = 0;   // 1 to enter with the own team, 0 to wait for other players
};
inline constexpr Command<void(TeamSignUp)> signUpForTeamDungeon{100522};

struct TeamDungeonResult {
    int32_t id = 0;
    int32_t times = 0;  // the seconds that were left; 0 after a defeat
    int32_t over = 0;   // not 0 for a victory in any case
};

struct TeamScore {
    int64_t id = 0;
    std::string name;
    int64_t jifen = 0;  // the damage that he has done to the monsters
};
struct TeamScores {
    std::vector<TeamScore> list;
    int64_t teamId = 0;  // the leader of the team
    int32_t winState = 0;
};

struct RankedMember {
    std::string name;
    int64_t jifen = 0;
    int32_t job = 0, zhandou = 0;
    bool operator==(const RankedMember&) const = default;
};
struct RankedTeam {
    int32_t times = 0;  // how many seconds the team needed
    std::vector<RankedMember> chenyuan;
    bool operator==(const RankedTeam&) const = default;
};
struct TeamRanking {
    int32_t mapid = 0;
    std::vector<RankedTeam> rows;
    OwnPlace own;
};

inline constexpr Command<void()> wakeTeam{102249};
inline constexpr Command<Undeclared(RankingOf)> askBattleRanking{102252};
inline constexpr Command<BattlegroundState(int32_t id)> askBattleground{102265};
inline constexpr Push<void(int32_t boss)> teamBossCame{801113};
inline constexpr Incoming newBattleScores{801115};  // its body has several forms
inline constexpr Incoming battleEnded{801117};      // its body has several forms
