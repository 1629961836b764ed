#include "screens/panels/buttons.h"

#include "gamedata/DateUtil.h"

std::string ButtonCaption::timeLeft(int64_t seconds) {
    constexpr int64_t day = 86400;
    return seconds <= 0 ? "" : seconds > day ? DateUtil::getPeriodTimes5(seconds) : DateUtil::getPeriodTimes(seconds);
}
