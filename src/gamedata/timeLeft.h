#pragma once
#include "gamedata/DateUtil.h"

// Returns a remaining time as text. `form` is the function that formats it, one of those in DateUtil. Most of them
// leave out the seconds, so a time below one minute is always formatted with seconds.
inline std::string timeLeft(int64_t seconds, std::string (*form)(int64_t) = DateUtil::getPeriodTimes5All) {
    return seconds < 60 ? DateUtil::getPeriodTimes_b(seconds) : form(seconds);
}
