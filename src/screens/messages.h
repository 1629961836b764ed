#pragma once
#include "net/Message.h"

struct Line {  // a copy of the world, and how many are in it
    int32_t id = 0, num = 0;
};
inline constexpr Command<std::vector<Line>()> listLines{100015};
inline constexpr Command<void(std::string line)> orderAsTester{199999};
