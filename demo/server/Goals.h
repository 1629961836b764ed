#pragma once
#include "Role.h"

#include <map>

namespace demo {

// What a goal of the table "goal" brings when it is taken, in place of putting its award into the bag.
struct OnGoal {
    using Run = void (*)(Role& role, int32_t award);
    OnGoal(int32_t goal, Run run) { all()[goal] = run; }
    static std::map<int32_t, Run>& all() {
        static std::map<int32_t, Run> all;
        return all;
    }
};

}  // namespace demo
