#pragma once
#include "Role.h"

namespace demo {

// What a character has learnt beside his skills.
struct Talents {
    static constexpr const char* saved = "talents";
    int32_t level = 0, points = 0;
};

}  // namespace demo
