#pragma once
#include "base/value.h"

#include <algorithm>

// Returns the combat power that a player needs to travel from a station. `station` is its row in the table "post".
// `today` is the number of days since the server was opened, or since it was merged if `isMerged` is true; it is 0 on
// the first day.
// The column "fight" contains one number for all days, or a list. The list begins with the power for each day after the
// opening, and ends with the power for each day after a merge. On days that aren't in the list the last power for such
// servers is needed.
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
