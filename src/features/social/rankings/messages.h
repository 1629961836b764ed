#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct RankingRequest {             // places count from 1, and both are part of it
    int32_t type = 0, minType = 0;  // which ranking, and of which class; 0 for all
    int32_t from = 0, to = 0;

    void turn(int page, int rows) {
        from = (page - 1) * rows + 1;
        to = page * rows;
    }
    bool operator==(const RankingRequest&) const = default;
};
struct Ranked {
    int32_t index = 0;
    int64_t id = 0;
    std::string name, familyName;
    int32_t faction = 0;
    int32_t value = 0, value2 = 0;  // for levels the second one counts rebirths
};
struct Ranking {
    int32_t total = 0;
    std::vector<Ranked> rows;
};
inline constexpr Command<Ranking(RankingRequest)> listRanking{101401};

struct OwnRank {
    int32_t index = 0;  // 0: none
    int64_t id = 0;
    std::string name;
    int32_t faction = 0, value = 0;
};

struct TopPlayer {  // the best of a class
    int64_t id = 0;
    int32_t zhanli = 0, sex = 0, faction = 0;
    std::string name, family;
};
