#pragma once
#include <cstdint>
#include <vector>

// What the player has handed in for the collections of equipment: by collection and class, the parts.
struct CollectedParts {
    int32_t job;
    std::vector<int32_t> parts;
};
struct Collected {  // 501138 lists them
    int32_t id;
    std::vector<CollectedParts> classes;
};
