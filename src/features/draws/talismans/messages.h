#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// What monsters leave for the lucky: packs, and the talismans that call them.
struct Talismans {
    struct Count {
        int32_t dtype = 0, dnums = 0;
    };
    struct Drop {
        int32_t type = 0, moster = 0, item = 0, nums = 0, times = 0;
    };
    int32_t mojinId = 0, mojinum = 0;  // the highest that is active, and the ingots that monsters brought
    int32_t xinyun = 0;                // luck
    std::vector<Count> listrr;         // packs that came, by their kinds
    std::vector<Drop> jilurr;
};
struct LuckyPack {
    int32_t cid = 0, type = 0, count = 0;
};
inline constexpr Push<void(LuckyPack)> luckyPackCame{800215};
