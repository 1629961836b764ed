#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// An activity that a player can still make up for today if he has left it out yesterday (找回). Dungeons are handled
// separately. Each activity is registered as an OnMissed, and its key is the row in the table "back":
//   const OnMissed carts(Missed::Escort, {[](Role& role) { return role.get<Escorts>().missed; }});
struct MissedRules {
    int32_t (*runs)(Role& role);            // how often he can make up for it
    int32_t (*task)(Role& role) = nullptr;  // the id of the task whose reward he gets
};
struct OnMissed : Rows<OnMissed, int32_t, MissedRules> {
    using Rows::Rows;
};
// Is called when a new day begins, and returns how many chances the player has left unused on the previous day.
// `lastDay` is the day on which he has played last, `done` how many chances he used on that day, and `most` how many
// there are each day.
inline int32_t leftOut(int32_t lastDay, int32_t today, int32_t done, int32_t most) {
    if (!lastDay) return 0;
    return lastDay == today - 1 ? std::max(0, most - done) : most;
}

}  // namespace demo
