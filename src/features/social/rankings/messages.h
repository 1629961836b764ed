#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct RankingRequest {     // 101401; places count from 1, and both are part of it
    int32_t type, minType;  // which ranking, and of which class; 0 for all
    int32_t from, to;

    void turn(int page, int rows) { from = (page - 1) * rows + 1, to = page * rows; }
    bool operator==(const RankingRequest&) const = default;
};
struct Ranked {
    int32_t index;
    int64_t id;
    std::string name, familyName;
    int32_t faction;
    int32_t value, value2;  // for levels the second one counts rebirths
};
struct Ranking {  // 501401
    int32_t total;
    std::vector<Ranked> rows;
};
struct OwnRank {    // 501402
    int32_t index;  // 0: none
    int64_t id;
    std::string name;
    int32_t faction, value;
};

struct TopPlayer {  // 800909 lists the best of each class
    int64_t id;
    int32_t zhanli, sex, faction;
    std::string name, family;
};
