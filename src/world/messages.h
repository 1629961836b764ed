#pragma once
#include "net/Message.h"

struct CampOfRole {
    int64_t role = 0;
    int32_t camp = 0;
};
inline constexpr Push<void(std::vector<CampOfRole>)> newCamps{801102};
