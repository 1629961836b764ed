#pragma once
#include "base/value.h"

#include <cstdint>
#include <string>
#include <vector>

// 503002: shares of today's grand prize.
struct XinHaoLiVo {
    int32_t allnum = 0, mynum = 0;    // of all players, and of this one
    std::vector<std::string> listrr;  // who bought them, the last one first

    Value make() const;  // as scripts know it
};
