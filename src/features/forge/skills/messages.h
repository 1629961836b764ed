#pragma once
#include <cstdint>
#include <vector>

// A special ring that is awake: how far it is refined, and the luck that has gathered since.
struct SpecialRing {
    int32_t id = 0, lvl = 0, xingyun = 0;
};
struct RingRecord {     // 501130
    int32_t level = 0;  // which all have in common
    std::vector<SpecialRing> rings;
};
struct RefineRing {  // 101131
    int32_t id = 0, type = 0, unused = 0;
};
struct RingRefined {  // 501131
    int32_t ok = 0, luck = 0;
};
