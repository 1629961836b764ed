#include "base/calendar.h"

#include <chrono>

using namespace std::chrono;

namespace {

constexpr milliseconds zone = hours(8);

}  // namespace

Calendar::Calendar(int64_t milliseconds) {
    sys_time<std::chrono::milliseconds> wall(std::chrono::milliseconds(milliseconds) + zone);
    sys_days today = floor<days>(wall);
    year_month_day date = today;
    year = static_cast<int>(date.year());
    month = static_cast<int32_t>(static_cast<unsigned>(date.month()));
    day = static_cast<int32_t>(static_cast<unsigned>(date.day()));
    hh_mm_ss time(floor<std::chrono::seconds>(wall - today));
    hours = static_cast<int32_t>(time.hours().count());
    minutes = static_cast<int32_t>(time.minutes().count());
    seconds = static_cast<int32_t>(time.seconds().count());
    weekDay = static_cast<int32_t>(weekday(today).c_encoding());
}

int64_t dayStart(int32_t date) {
    auto part = [](int32_t number) { return static_cast<unsigned>(number); };
    sys_days day = year(date / 10000) / month(part(date / 100 % 100)) / std::chrono::day(part(date % 100));
    return duration_cast<milliseconds>(day.time_since_epoch() - zone).count();
}

std::string timeText(const char* format, time_t moment) {
    char text[64];
    return {text, std::strftime(text, sizeof text, format, std::localtime(&moment))};
}
