#pragma once
#include "base/value.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// How many shares of today's grand prize the players have bought.
struct XinHaoLiVo {
    int32_t allnum = 0, mynum = 0;    // the shares of all players together, and those of this player
    std::vector<std::string> listrr;  // the names of the buyers, the last buyer first

    Value make() const;  // the record for scripts
};
inline constexpr Command<XinHaoLiVo()> askLottery{103002};
