#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct BossKills {
    int32_t boss = 0, count = 0;
};
struct VipStates {
    std::vector<int32_t> taken;  // the reward of each level, from the first: 1 once it was taken
    std::vector<BossKills> kills;
};
struct PrivilegeStates {
    int32_t total = 0;           // ingots bought so far
    std::vector<int32_t> taken;  // as above
    // What can be recharged, and how this list is to be read.
    std::vector<int32_t> chongzhiDatarr{};
    int32_t chongzhiType = 0;
};

inline constexpr Command<void(int32_t place)> claimVipReward{103201};
