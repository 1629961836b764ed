#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// What the player has handed in for the collections of equipment: by collection and class, the parts.
struct CollectedParts {
    int32_t job = 0;
    std::vector<int32_t> parts;
};
struct GivenPiece {
    int32_t id = 0, part = 0, job = 0;
};
inline constexpr Command<void(GivenPiece)> collectItem{101139};

struct Collected {
    int32_t id = 0;
    std::vector<CollectedParts> classes;
};
inline constexpr Command<std::vector<Collected>()> listCollected{101138};
