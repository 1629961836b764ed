#include "screens/panels/buttons.h"

#include "gamedata/DateUtil.h"

// Nobody waits for the end of what lasts a year, and who has days or hours left needs nothing smaller.
std::string ButtonCaption::timeLeft(int64_t seconds) {
    constexpr int64_t year = 365 * 86400;
    if (seconds <= 0 || seconds >= year) return "";
    std::string text = DateUtil::getPeriodTimes_b(seconds);
    constexpr std::string_view hours = "小时";  // there is little room
    if (size_t at = text.find(hours); at != text.npos) text.replace(at, hours.size(), "时");
    return text;
}
