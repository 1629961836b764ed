#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct MountGear {
    int32_t type = 0, cid = 0;
};
struct MountState {
    int32_t rides = 0, mcid = 0, lucky = 0;
    std::vector<MountGear> gear;
};
inline constexpr Command<MountState()> askMounts{100672};

struct MountTrained {
    int32_t mcid = 0, lucky = 0;
};
inline constexpr Command<MountTrained()> raiseMount{100676};
