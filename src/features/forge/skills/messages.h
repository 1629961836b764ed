#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// A special ring (特戒) with its own level. `xingyun` is the luck that the player has got from failed tries to refine
// it.
struct SpecialRing {
    int32_t id = 0, lvl = 0, xingyun = 0;
};
struct RingRecord {
    int32_t level = 0;  // the common level of all rings
    std::vector<SpecialRing> rings;
};
struct RefineRing {
    int32_t id = 0, type = 0, unused = 0;
};
// The result of refining a ring. `ok` is 0 if the try has failed, and `luck` is the luck that the player then gets.
struct RingRefined {
    int32_t ok = 0, luck = 0;
};
inline constexpr Command<RingRefined(RefineRing)> refineRing{101131};

inline constexpr Command<int32_t()> raiseRing{101128};  // raises the common level, and returns the new one
