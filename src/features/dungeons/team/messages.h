#pragma once
#include "features/crossserver/battles/messages.h"

struct TeamSignUp {  // 100522
    int32_t id;
    int32_t state;  // 0 takes it back
    int32_t join;   // 1 with the whole team, 0 to be matched with others
};
struct TeamDungeonResult {  // 801117: seconds that were left, 0 after a defeat
    int32_t id, times, over;
};

struct TeamScore {
    int64_t id;
    std::string name;
    int64_t jifen;  // what he has done to the monsters
};
struct TeamScores {  // 801115
    std::vector<TeamScore> list;
    int64_t teamId;  // who leads
    int32_t winState;
};

struct RankedMember {
    std::string name;
    int64_t jifen;
    int32_t job, zhandou;
};
struct RankedTeam {
    int32_t times;  // seconds that it took
    std::vector<RankedMember> chenyuan;
};
struct TeamRanking {  // 502252
    int32_t mapid;
    std::vector<RankedTeam> rows;
    int64_t jifen;  // his own, and his place
    int32_t index;
};
