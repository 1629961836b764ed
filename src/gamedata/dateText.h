/*
 * Joins numbers with language texts to form a date; the overload for milliseconds splits the time
 * with Calendar first.
 */
#pragma once
#include "base/calendar.h"
#include "gamedata/ErrorUtil.h"

// A date as text: 2024年3月5日.
inline std::string dateText(int32_t year, int32_t month, int32_t day) {
    // The numbers aren't padded, so these texts don't sort by date.
    return std::to_string(year) + language(180161) + std::to_string(month) + language(18016) + std::to_string(day) +
           language(18017);
}
inline std::string dateText(int64_t milliseconds) {
    Calendar date(milliseconds);
    return dateText(date.year, date.month, date.day);
}
