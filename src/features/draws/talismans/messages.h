#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The state of the talismans (摸金神符). An active talisman makes monsters drop ingots and lucky packs (宝袋).
struct Talismans {
    struct Count {
        int32_t dtype = 0, dnums = 0;
    };
    struct Drop {
        int32_t type = 0;    // the kind of pack
        int32_t moster = 0;  // the monster
        int32_t item = 0, nums = 0;
        int32_t times = 0;  // the time, in seconds of the server's clock
    };
    int32_t mojinId = 0;        // the highest active talisman, or 0
    int32_t mojinum = 0;        // the ingots that monsters have dropped today
    int32_t xinyun = 0;         // the player's luck
    std::vector<Count> listrr;  // how many packs of each kind monsters have dropped today
    std::vector<Drop> jilurr;   // these packs
};
// A monster has just dropped a pack with this item.
struct LuckyPack {
    int32_t cid = 0, type = 0, count = 0;
};
inline constexpr Push<void(LuckyPack)> luckyPackCame{800215};
