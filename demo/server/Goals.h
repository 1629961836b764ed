#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// What a goal of the table "goal" brings when it is taken, in place of putting its award into the bag.
struct OnGoal : Rows<OnGoal, int32_t, void (*)(Role& role, int32_t award)> {
    using Rows::Rows;
};

}  // namespace demo
