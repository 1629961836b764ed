#pragma once
#include "net/Message.h"

#include <array>
#include <cstdint>

// The points of the player for each of the five constellations. There are two kinds of points.
struct StarPoints {
    std::array<int32_t, 5> first{}, second{};
};
inline constexpr Command<StarPoints()> askStars{101102};

// Replaces a star by the next one of its constellation. `place` is the index of the constellation.
inline constexpr Command<void(int32_t star, int32_t place)> raiseOwnStar{101103};
