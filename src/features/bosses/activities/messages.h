#pragma once
#include "net/Message.h"

#include <cstdint>
#include <string>

struct FirstKill {
    int32_t mid = 0;
    std::string name;  // of who did it
};
inline constexpr Command<std::vector<FirstKill>()> listFirstKillers{100457};
