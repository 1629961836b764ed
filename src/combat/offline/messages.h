#pragma once
#include <cstdint>
#include <vector>

struct OfflineHook {              // 502701
    int32_t seconds = 0;          // that the player was away
    std::vector<int32_t> equips;  // what he has found meanwhile
};
