#pragma once
#include "net/Message.h"

// The camp for which a player fights in a battle.
struct CampOfRole {
    int64_t role = 0;
    int32_t camp = 0;
};
inline constexpr Push<void(std::vector<CampOfRole>)> newCamps{801102};
