#include "base/calendar.h"

#include <chrono>

using namespace std::chrono;

namespace {

constexpr milliseconds serverZone = hours(8);  // ahead of UTC

}  // namespace

Calendar::Calendar(int64_t milliseconds) {
    sys_time<std::chrono::milliseconds> serverTime(std::chrono::milliseconds(milliseconds) + serverZone);
    sys_days today = floor<days>(serverTime);
    year_month_day date = today;
    year = static_cast<int>(date.year());
    month = static_cast<int32_t>(static_cast<unsigned>(date.month()));
    day = static_cast<int32_t>(static_cast<unsigned>(date.day()));
    hh_mm_ss time(floor<std::chrono::seconds>(serverTime - today));
    hours = static_cast<int32_t>(time.hours().count());
    minutes = static_cast<int32_t>(time.minutes().count());
    seconds = static_cast<int32_t>(time.seconds().count());
    weekDay = static_cast<int32_t>(weekday(today).c_encoding());
}

int64_t dayStart(int32_t yyyymmdd) {
    auto monthNumber = static_cast<unsigned>(yyyymmdd / 100 % 100);
    auto dayNumber = static_cast<unsigned>(yyyymmdd % 100);
    sys_days date = year(yyyymmdd / 10000) / month(monthNumber) / day(dayNumber);
    return duration_cast<milliseconds>(date.time_since_epoch() - serverZone).count();
}

std::string timeText(const char* format, time_t moment) {
    char text[64];
    return {text, std::strftime(text, sizeof text, format, std::localtime(&moment))};
}
