#pragma once
#include "base/value.h"

#include <algorithm>

// The combat power that a station asks for, `today` days after the server's opening or its merge. The table has a step
// for some of the first days, and another after them; servers that were merged have their own.
inline int32_t neededPower(const Value& station, int32_t today, bool isMerged) {
    const Value& steps = station["fight"];
    if (!steps.size()) return steps.i();
    const Value& days = station[isMerged ? "hefu_zhiqian" : "kaifu_zhiqian"];
    int last = station.i(isMerged ? "hefu_zhihou" : "kaifu_zhihou");
    int count = static_cast<int>(std::min(days.size(), steps.size()));
    int first = isMerged ? static_cast<int>(steps.size()) - count : 0;
    if (!count) return 0;
    for (int i = 0; i < count && !(last > 0 && today >= last); ++i)
        if (days[i].i() - 1 == today) return steps[first + i].i();
    return steps[first + count - 1].i();
}
