#pragma once
#include "base/lists.h"
#include "gamedata/DateUtil.h"

// The number of days until the next of these week days. 0 means today, and the result is at least `from`. If the list
// is empty, the result is `from`.
inline int32_t daysUntil(const Value& week, int32_t from) {
    for (int32_t days = from; days < from + 7; ++days)
        if (any(week.items(), [&](const Value& day) { return day.i() == (DateUtil::getwhatDay() + days) % 7; }))
            return days;
    return from;
}
