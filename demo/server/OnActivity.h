#pragma once
#include "Role.h"

#include <map>

namespace demo {

// When a row of an activity can be taken. Activities run as the table "activity_info" says, and their rows stand in
// "other_activity"; the feature says in its own file what they ask for:
//   const OnActivity level(2003, [](Role& role, int32_t, const Value& row) { return ...; });
struct OnActivity {
    using IsDue = bool (*)(Role& role, int32_t index, const Value& row);
    OnActivity(int32_t id, IsDue isDue) { all()[id] = isDue; }
    static std::map<int32_t, IsDue>& all() {
        static std::map<int32_t, IsDue> all;
        return all;
    }
};

// Tells the player how an activity stands after something that it counts. Nothing happens when it doesn't run.
void tellActivity(Role& role, int32_t id);

}  // namespace demo
