#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The player's progress with a task of the road of conquest (征服之路).
struct RoadTask {
    int32_t id = 0;
    int64_t num = 0;    // how often the task was done, such as the number of killed monsters; -1 if it is finished
    int32_t state = 0;  // of the reward: 0 not earned yet, 1 earned, 2 taken
};
// A prize for finished tasks. `id` is the number of tasks that it needs, and `state` has the values of RoadTask::state.
struct RoadPrize {
    int32_t id = 0, state = 0;
};
struct RoadState {
    int32_t danwei = 0;  // the stage of the road on which the player is
    std::vector<RoadTask> info;
    std::vector<RoadPrize> award;
};

inline constexpr Push<void(int32_t id, int64_t progress)> newRoadProgress{800905};
