#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct TreasureItem {
    int32_t cid, count;
};
struct TreasureDraw {  // 102603
    int32_t kind, count;
};
struct TreasureDrawn {  // 502603
    int32_t best, points;
};
struct TreasureWon {  // 502614
    int32_t cid, turns;
};
struct TreasureFinder {  // 801303, and 801302 as a list
    int64_t id;
    std::string name;
    std::vector<TreasureItem> items;
};
struct TreasureCounts {  // 502604
    int32_t free, week;
};

// 502606: the secret treasure.
struct MiBaoVo {
    int32_t jifen = 0, lunNum = 0;        // points, and turns of the wheel so far
    std::vector<int32_t> awarAll;         // what was won
    std::vector<int32_t> xunbaorr;        // points for which a reward was taken
    int32_t mikfday = 0;                  // the date of its first day
    std::vector<TreasureItem> swItemArr;  // what lies on the wheel
};
