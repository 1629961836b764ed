#pragma once
#include "base/owner.h"

#include <cstdint>
#include <optional>

// What monsters leave for the lucky: packs, and the talismans that call them.
struct LuckyPacks : Owner {
    struct Count {
        int32_t dtype, dnums;
    };
    struct Drop {
        int32_t type, moster, item, nums, times;
    };
    struct State {
        int32_t mojinId = 0, mojinum = 0;  // the talisman's level, and how many he has
        int32_t xinyun = 0;                // luck
        std::vector<Count> listrr;
        std::vector<Drop> jilurr;
    };
    std::optional<State> state;  // nothing until the server has told
};
