#include "screens/panels/buttons.h"

#include "gamedata/DateUtil.h"

// Nobody waits for the end of what lasts a year.
std::string ButtonCaption::timeLeft(int64_t seconds) {
    constexpr int64_t year = 365 * 86400;
    return seconds > 0 && seconds < year ? DateUtil::getPeriodTimes_b(seconds) : "";
}
