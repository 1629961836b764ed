#pragma once
#include "net/Message.h"

// A copy of the game world, and the number of players in it. Several copies run in parallel.
struct Line {
    int32_t id = 0, num = 0;
};
inline constexpr Command<std::vector<Line>()> listLines{100015};
inline constexpr Command<void(std::string line)> orderAsTester{199999};
