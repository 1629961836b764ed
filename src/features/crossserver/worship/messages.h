#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>

// The lord of the city, and those who worship him today.
struct WorshipRecord {
    int64_t chengZhuID = 0;  // 0 while there is none
    std::string name;
    int32_t beishu = 1;                        // how many times a worship counts
    int32_t allNum = 0;                        // the player's worships
    int32_t biShiRenShu = 0, moBaiRenShu = 0;  // those who despise him, and those who worship
};
inline constexpr Command<WorshipRecord()> askWorship{100638};

inline constexpr Command<int32_t(int32_t)> askStatue{100637};  // the local server has no answer
