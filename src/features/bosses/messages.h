#pragma once
#include <cstdint>
#include <vector>

// When bosses come back. A time that is over means that one lives there.
struct BossLife {
    struct Place {
        int32_t mapID, lasttime;  // in seconds of the server
    };
    int32_t id;
    std::vector<Place> arr;
};
struct BossLives {  // 500194
    enum Kind : int32_t { Ordinary = 1, World, Island = 17500, Foreign = 31300 };
    int32_t kind;
    std::vector<BossLife> bosses;
};
