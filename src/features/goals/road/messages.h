#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// How far the player is on the road of conquest.
struct RoadTask {  // the push of its progress has no state
    int32_t id = 0;
    int64_t num = 0;  // -1: all of it
    int32_t state = 0;
};
struct RoadPrize {
    int32_t id = 0, state = 0;
};
struct RoadState {
    int32_t danwei = 0;  // the stage
    std::vector<RoadTask> info;
    std::vector<RoadPrize> award;
};

inline constexpr Push<void(int32_t id, int64_t progress)> newRoadProgress{800905};
