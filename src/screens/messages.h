#pragma once
#include "net/Message.h"

// One of the parallel copies of the world, with the number of players in it.
struct Line {
    int32_t id = 0, num = 0;
};
inline constexpr Command<std::vector<Line>()> listLines{100015};
inline constexpr Command<void(std::string line)> orderAsTester{199999};
