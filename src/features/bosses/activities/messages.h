#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>

// The player who was the first of the server to kill a boss.
struct FirstKill {
    int32_t mid = 0;  // the boss
    std::string name;
};
inline constexpr Command<std::vector<FirstKill>()> listFirstKillers{100457};
