#pragma once
#include "base/lists.h"
#include "gamedata/DateUtil.h"

// Returns in how many days the next of the week days in `week` is. 0 means today. Days that are less than `from` days
// away are skipped, so 1 leaves out today. If the list is empty, the result is `from`.
inline int32_t daysUntil(const Value& week, int32_t from) {
    for (int32_t days = from; days < from + 7; ++days)
        if (any(week.items(), [&](const Value& day) { return day.i() == (DateUtil::getwhatDay() + days) % 7; }))
            return days;
    return from;
}
