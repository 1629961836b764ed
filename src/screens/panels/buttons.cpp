#include "screens/panels/buttons.h"

#include "gamedata/DateUtil.h"

// Nobody waits for the end of what lasts a year, and who has days or hours left needs nothing smaller.
std::string ButtonCaption::timeLeft(int64_t seconds) {
    constexpr int64_t year = 365 * 86400;
    if (seconds <= 0 || seconds >= year) return "";
    std::string text = DateUtil::getPeriodTimes_b(seconds);
    for (std::string_view unit : {"天", "小时"})
        if (size_t at = text.find(unit); at != text.npos) text.resize(at + unit.size());
    return text;
}
