#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct MountGear {
    int32_t type = 0, cid = 0;
};
// The mount of the player. `rides` is 1 while he rides it, `mcid` is its kind, and `lucky` its blessing: the points
// towards its next tier.
struct MountState {
    int32_t rides = 0, mcid = 0, lucky = 0;
    std::vector<MountGear> gear;
};
inline constexpr Command<MountState()> askMounts{100672};

// The mount after a step of training. A new kind means that it has reached the next tier.
struct MountTrained {
    int32_t mcid = 0, lucky = 0;
};
inline constexpr Command<MountTrained()> raiseMount{100676};
