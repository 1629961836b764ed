#pragma once
#include <cstdint>
#include <vector>

// A special ring that is awake: how far it is refined, and the luck that has gathered since.
struct SpecialRing {
    int32_t id, lvl, xingyun;
};
struct RingRecord {  // 501130
    int32_t level;   // which all have in common
    std::vector<SpecialRing> rings;
};
struct RefineRing {  // 101131
    int32_t id, type, unused;
};
struct RingRefined {  // 501131
    int32_t ok, luck;
};
