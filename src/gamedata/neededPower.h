#pragma once
#include "base/value.h"

#include <algorithm>

// The combat power that a player needs to travel from a station to its destination. `station` is the row of the table
// "post", and `today` the number of days since the server was opened or merged, where the first day is 0. The list
// "fight" contains the power for each of the first days, first for new servers and then for merged ones. On all later
// days the last one of them is needed.
inline int32_t neededPower(const Value& station, int32_t today, bool isMerged) {
    const Value& powers = station["fight"];
    if (!powers.size()) return powers.i();  // a single number for all days
    const Value& days = station[isMerged ? "hefu_zhiqian" : "kaifu_zhiqian"];
    int count = static_cast<int>(std::min(days.size(), powers.size()));
    if (!count) return 0;
    int first = isMerged ? static_cast<int>(powers.size()) - count : 0;
    int finalFrom = station.i(isMerged ? "hefu_zhihou" : "kaifu_zhihou");  // from this day on the last one is needed
    bool isFinal = finalFrom > 0 && today >= finalFrom;
    for (int i = 0; i < count && !isFinal; ++i)
        if (days[i].i() - 1 == today) return powers[first + i].i();
    return powers[first + count - 1].i();
}
