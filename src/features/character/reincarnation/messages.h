#pragma once
#include "net/Message.h"

#include <array>
#include <cstdint>

// The points that the player has spent against one class: `strikes` increases the damage that he does to this class,
// and `takes` reduces the damage that he takes from it.
struct Against {
    int32_t strikes = 0, takes = 0;
};
struct Reincarnation {
    int32_t level = 0, exp = 0, points = 0;  // `points` haven't been spent yet
    std::array<Against, 3> classes{};
};
// Spends points, or takes back all points that the player has spent.
struct PointsRequest {
    enum Kind { Reset, Spend };
    int32_t kind = 0;
    // First the points for `strikes` against each of the three classes, then those for `takes`.
    std::array<int32_t, 6> added{};
};
inline constexpr Command<void(PointsRequest)> spendReincarnationPoints{100112};
