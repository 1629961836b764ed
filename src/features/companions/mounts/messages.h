#pragma once
#include <cstdint>
#include <vector>

struct MountGear {
    int32_t type, cid;
};
struct MountState {  // 500672
    int32_t rides, mcid, lucky;
    std::vector<MountGear> gear;
};
struct MountTrained {  // 500676
    int32_t mcid, lucky;
};
