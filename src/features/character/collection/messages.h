#pragma once
#include <cstdint>
#include <vector>

// What the player has handed in for the collections of equipment: by collection and class, the parts.
struct CollectedParts {
    int32_t job = 0;
    std::vector<int32_t> parts;
};
struct GivenPiece {  // 101139
    int32_t id = 0, part = 0, job = 0;
};
struct Collected {  // 501138 lists them
    int32_t id = 0;
    std::vector<CollectedParts> classes;
};
