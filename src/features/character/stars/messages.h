#pragma once
#include "net/Message.h"

#include <array>
#include <cstdint>

// What the player has gathered for each of the five constellations, of both kinds of points.
struct StarPoints {
    std::array<int32_t, 5> first{}, second{};
};
inline constexpr Command<StarPoints()> askStars{101102};

inline constexpr Command<void(int32_t star, int32_t place)> raiseOwnStar{101103};
