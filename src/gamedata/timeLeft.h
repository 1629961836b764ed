#pragma once
#include "gamedata/DateUtil.h"

// A remaining time as text, formatted by `form`. Most of the functions for this return no seconds, so the last minute
// is formatted in another way.
inline std::string timeLeft(int64_t seconds, std::string (*form)(int64_t) = DateUtil::getPeriodTimes5All) {
    return seconds < 60 ? DateUtil::getPeriodTimes_b(seconds) : form(seconds);
}
