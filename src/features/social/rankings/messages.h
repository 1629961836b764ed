#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// Asks for one page of a ranking.
struct RankingRequest {
    int32_t type = 0;          // the kind of ranking
    int32_t minType = 0;       // only players of this class; 0 for all classes
    int32_t from = 0, to = 0;  // the first and the last place of the page; places count from 1

    void turn(int page, int rows) {  // called by PagedList
        from = (page - 1) * rows + 1;
        to = page * rows;
    }
    bool operator==(const RankingRequest&) const = default;
};
// A player in a ranking.
struct Ranked {
    int32_t index = 0;  // his place, from 1
    int64_t id = 0;
    std::string name, familyName;
    int32_t faction = 0;
    int32_t value = 0;   // by which the players are ranked
    int32_t value2 = 0;  // only in the ranking of levels: the number of rebirths
};
struct Ranking {
    int32_t total = 0;  // the number of players in the whole ranking
    std::vector<Ranked> rows;
};
inline constexpr Command<Ranking(RankingRequest)> listRanking{101401};

// The player's own place in a ranking.
struct OwnRank {
    int32_t index = 0;  // 0: he isn't in the ranking
    int64_t id = 0;
    std::string name;
    int32_t faction = 0, value = 0;
};

struct TopPlayer {  // the best player of a class
    int64_t id = 0;
    int32_t zhanli = 0, sex = 0, faction = 0;
    std::string name, family;
};
