#pragma once
#include <cstdint>
#include <vector>

struct BossKills {
    int32_t boss, count;
};
struct VipStates {
    std::vector<int32_t> taken;  // the reward of each level, from the first: 1 once it was taken
    std::vector<BossKills> kills;
};
struct PrivilegeStates {
    int32_t total;               // ingots bought so far
    std::vector<int32_t> taken;  // as above
};
