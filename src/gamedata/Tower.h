#pragma once
#include "base/owner.h"

#include <cstdint>

// The tower that the player climbs alone. The floor that he is on, or will enter next, is `dangguan` of MapData.
struct Tower : Owner {
    static constexpr int32_t scene = 19900;

    int32_t maxGuan = 0;   // the highest floor that he has reached
    int32_t jointime = 0;  // when he entered this one, in seconds of the server
    int32_t guaiwu = 0;    // monsters on it
    int32_t saodang = 0;   // 1 while lower floors are cleared for him
};
