#pragma once
#include "gamedata/ItemCount.h"

#include <cstdint>
#include <string>
#include <vector>

struct TreasureDraw {  // 102603
    int32_t kind = 0, count = 0;
};
struct TreasureDrawn {  // 502603
    int32_t best = 0, points = 0;
};
struct TreasureWon {  // 502614
    int32_t cid = 0, turns = 0;
};
struct TreasureFinder {  // 801303, and 801302 as a list
    int64_t id = 0;
    std::string name;
    std::vector<ItemCount> items;
};
struct TreasureCounts {  // 502604
    int32_t free = 0, week = 0;
};

// 502606: the secret treasure.
struct MiBaoVo {
    struct Prize {
        int32_t itemId = 0, itemnum = 0;
    };
    int32_t jifen = 0, lunNum = 0;  // points, and turns of the wheel so far
    std::vector<int32_t> awarAll;   // what was won
    std::vector<int32_t> xunbaorr;  // points for which a reward was taken; below 0 those that he only keeps from before
    int32_t mikfday = 0;            // the date of its first day
    std::vector<Prize> swItemArr;   // what lies on the wheel
};
