#pragma once
#include <cstdint>
#include <vector>

struct Liveness {  // 502955
    struct Count {
        int32_t id, count;
    };
    enum Chest { Locked, Claimable, Opened };

    int32_t huoyue, bought;     // points of today
    std::vector<Count> tasks;   // how often; -1: done
    std::vector<Count> chests;  // by their index
};
