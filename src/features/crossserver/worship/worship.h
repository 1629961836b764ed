#pragma once
#include "gamedata/Definitions.h"

// The rules for worshipping the lord of the castle. Client and server both use them.
struct Worship {
    static constexpr int mostADay = 10;
    static const Value& hours() { return table("activity")[5]["open_time"]; }
    static const Value& steps() { return table("activity_worship")[1]; }

    // Returns by how much the experience is multiplied. It depends on the number of participants.
    static int32_t rate(int32_t participants) {
        const Value& participantsForStep = steps()["freshen_double"];
        int step = 0;
        while (step + 1 < static_cast<int>(participantsForStep.size()) &&
               participants >= participantsForStep[step + 1].i())
            ++step;
        return steps()["freshen_rate"][step].i();
    }
    // Returns the experience for one worship.
    static int64_t experience(int32_t level, int64_t rate) {
        constexpr int32_t divisor = 5;
        return table("paodian")[level].i("worship_exp") * rate / divisor;
    }
};
