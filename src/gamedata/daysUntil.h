#pragma once
#include "base/lists.h"
#include "gamedata/DateUtil.h"

// In how many days one of these week days comes, `from` or more; 0 is today. An empty list has all of them.
inline int32_t daysUntil(const Value& week, int32_t from) {
    for (int32_t days = from; days < from + 7; ++days)
        if (any(week.items(), [&](const Value& day) { return day.i() == (DateUtil::getwhatDay() + days) % 7; }))
            return days;
    return from;
}
