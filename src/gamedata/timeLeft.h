#pragma once
#include "gamedata/DateUtil.h"

// The last minute of something in seconds, of which most forms say nothing.
inline std::string timeLeft(int64_t seconds, std::string (*form)(int64_t) = DateUtil::getPeriodTimes5All) {
    return seconds < 60 ? DateUtil::getPeriodTimes_b(seconds) : form(seconds);
}
