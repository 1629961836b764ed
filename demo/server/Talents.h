#pragma once
#include "Role.h"

namespace demo {

// The talents of a character, which he learns besides his skills.
struct Talents {
    static constexpr const char* saved = "talents";
    int32_t level = 0, points = 0;
};

}  // namespace demo
