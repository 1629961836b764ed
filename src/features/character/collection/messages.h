#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// The parts of a collection that the player has handed in for one class. `parts` has numbers of body parts.
struct CollectedParts {
    int32_t job = 0;
    std::vector<int32_t> parts;
};
// Hands in a piece of equipment for one part of the collection `id`.
struct GivenPiece {
    int32_t id = 0, part = 0, job = 0;
};
inline constexpr Command<void(GivenPiece)> collectItem{101139};

// The pieces of equipment that the player has handed in for the collection `id`, for each class.
struct Collected {
    int32_t id = 0;
    std::vector<CollectedParts> classes;
};
inline constexpr Command<std::vector<Collected>()> listCollected{101138};
