#pragma once
#include <cstdint>
#include <vector>

struct MountGear {
    int32_t type = 0, cid = 0;
};
struct MountState {  // 500672
    int32_t rides = 0, mcid = 0, lucky = 0;
    std::vector<MountGear> gear;
};
struct MountTrained {  // 500676
    int32_t mcid = 0, lucky = 0;
};
