#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>

// The lord of the castle, and how many players have worshipped or despised him today.
struct WorshipRecord {
    int64_t chengZhuID = 0;  // the lord's role; 0 without a lord
    std::string name;
    int32_t beishu = 1;       // by how much the experience for a worship is multiplied
    int32_t allNum = 0;       // how often the player has worshipped today
    int32_t biShiRenShu = 0;  // players who despise the lord
    int32_t moBaiRenShu = 0;  // players who worship the lord
};
inline constexpr Command<WorshipRecord()> askWorship{100638};

inline constexpr Command<int32_t(int32_t)> askStatue{100637};  // the local server has no answer
