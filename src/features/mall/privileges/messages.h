#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct BossKills {
    int32_t boss = 0, count = 0;
};
struct VipStates {
    std::vector<int32_t> taken;  // for each VIP level from 1 on: 1 if its reward was taken
    std::vector<BossKills> kills;
};
struct PrivilegeStates {
    int32_t total = 0;           // how many ingots the player has bought so far
    std::vector<int32_t> taken;  // for each level of the privileges from 1 on: 1 if its reward was taken
    // The amounts that the player can buy, and a number that tells scripts how to read them.
    std::vector<int32_t> chongzhiDatarr{};
    int32_t chongzhiType = 0;
};

inline constexpr Command<void(int32_t place)> claimVipReward{103201};
