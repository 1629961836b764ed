#pragma once
#include "base/Rows.h"
#include "Role.h"

#include <map>

namespace demo {

// The goals (目标) whose rewards a character has claimed.
struct Goals {
    static constexpr const char* saved = "goals";
    std::map<int32_t, int32_t> taken;  // by the row in the table "goal": 1 if the reward is claimed
};

// Special rewards of goals, by the row in the table "goal". The function is called instead of putting the reward into
// the bag.
struct OnGoal : Rows<OnGoal, int32_t, void (*)(Role& role, int32_t award)> {
    using Rows::Rows;
};

}  // namespace demo
