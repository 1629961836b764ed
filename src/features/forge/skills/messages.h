#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// A special ring that is awake: how far it is refined, and the luck that has gathered since.
struct SpecialRing {
    int32_t id = 0, lvl = 0, xingyun = 0;
};
struct RingRecord {
    int32_t level = 0;  // which all have in common
    std::vector<SpecialRing> rings;
};
struct RefineRing {
    int32_t id = 0, type = 0, unused = 0;
};
struct RingRefined {
    int32_t ok = 0, luck = 0;
};
inline constexpr Command<RingRefined(RefineRing)> refineRing{101131};

inline constexpr Command<int32_t()> raiseRing{101128};
