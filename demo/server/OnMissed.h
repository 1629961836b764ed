#pragma once
#include "base/Rows.h"
#include "Role.h"

namespace demo {

// What else than dungeons can be had when it was left out yesterday, by its row in the table "back":
//   const OnMissed carts(Missed::Escort, {[](Role& role) { return role.get<Escorts>().missed; }});
struct MissedRules {
    int32_t (*runs)(Role& role);
    int32_t (*task)(Role& role) = nullptr;  // whose reward it is
};
struct OnMissed : Rows<OnMissed, int32_t, MissedRules> {
    using Rows::Rows;
};
// When a day begins: how often he has left out yesterday what can be done so many times a day.
inline int32_t leftOut(int32_t lastDay, int32_t today, int32_t done, int32_t most) {
    if (!lastDay) return 0;
    return lastDay == today - 1 ? std::max(0, most - done) : most;
}

}  // namespace demo
