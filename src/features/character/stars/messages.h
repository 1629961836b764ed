#pragma once
#include <array>
#include <cstdint>

// What the player has gathered for each of the five constellations, of both kinds of points.
struct StarPoints {  // 501102
    std::array<int32_t, 5> first{}, second{};
};
