#pragma once
#include "base/Rows.h"
#include "Role.h"

#include <map>

namespace demo {

struct Goals {
    static constexpr const char* saved = "goals";
    std::map<int32_t, int32_t> taken;  // 1 once it is
};

// What a goal of the table "goal" brings when it is taken, in place of putting its award into the bag.
struct OnGoal : Rows<OnGoal, int32_t, void (*)(Role& role, int32_t award)> {
    using Rows::Rows;
};

}  // namespace demo
