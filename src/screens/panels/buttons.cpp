#include "screens/panels/buttons.h"

#include "gamedata/DateUtil.h"

// Returns only the largest units of the time, such as days and hours. The text is empty when the time is over, and also
// when more than a year is left.
std::string ButtonCaption::timeLeft(int64_t seconds) {
    constexpr int64_t year = 365 * 86400;
    if (seconds <= 0 || seconds >= year) return "";
    std::string text = DateUtil::getPeriodTimes_b(seconds);
    constexpr std::string_view hours = "小时", shortHours = "时";  // there is little room below a button
    if (size_t at = text.find(hours); at != text.npos) text.replace(at, hours.size(), shortHours);
    return text;
}
