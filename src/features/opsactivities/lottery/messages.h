#pragma once
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// Shares of today's grand prize.
struct XinHaoLiVo {
    int32_t allnum = 0, mynum = 0;    // of all players, and of this one
    std::vector<std::string> listrr;  // who bought them, the last one first

    Value make() const;  // as scripts know it
};
inline constexpr Command<XinHaoLiVo()> askLottery{103002};
