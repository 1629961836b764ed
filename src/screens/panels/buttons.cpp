#include "screens/panels/buttons.h"

#include "gamedata/DateUtil.h"

std::string ButtonCaption::timeLeft(int64_t seconds) { return seconds > 0 ? DateUtil::getPeriodTimes_b(seconds) : ""; }
