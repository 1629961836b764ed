#pragma once
#include "net/Message.h"

#include <array>
#include <cstdint>

// How much of the reincarnation's points goes against each class: into what one strikes, and into what one takes.
struct Against {
    int32_t strikes = 0, takes = 0;
};
struct Reincarnation {
    int32_t level = 0, exp = 0, points = 0;
    std::array<Against, 3> classes{};
};
struct PointsRequest {
    enum Kind { Reset, Spend };
    int32_t kind = 0;
    std::array<int32_t, 6> added{};  // to what one strikes against each class, then to what one takes
};
inline constexpr Command<void(PointsRequest)> spendReincarnationPoints{100112};
