#pragma once
#include "gamedata/Definitions.h"

// How the lord of the city is worshipped, by the tables. Client and server go by the same.
struct Worship {
    static constexpr int mostADay = 10;
    static const Value& hours() { return table("activity")[5]["open_time"]; }
    static const Value& steps() { return table("activity_worship")[1]; }

    // How many times each one counts when so many take part.
    static int32_t rate(int32_t participants) {
        const Value& counts = steps()["freshen_double"];
        int step = 0;
        while (step + 1 < static_cast<int>(counts.size()) && participants >= counts[step + 1].i()) ++step;
        return steps()["freshen_rate"][step].i();
    }
    static int64_t experience(int32_t level, int64_t rate) {
        constexpr int32_t shares = 5;
        return table("paodian")[level].i("worship_exp") * rate / shares;
    }
};
