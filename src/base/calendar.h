#pragma once
#include <cstdint>
#include <ctime>
#include <string>

// Date and time of a moment in the time zone of the game's servers (UTC+8), whatever the time zone of the device is.
struct Calendar {
    Calendar() = default;
    explicit Calendar(int64_t milliseconds);  // since the beginning of 1970 in UTC

    int32_t year = 1970, month = 1, day = 1;  // January is month 1
    int32_t hours = 0, minutes = 0, seconds = 0;
    int32_t weekDay = 0;  // 0 is Sunday
};

// The moment at which a date begins on the servers, in milliseconds since 1970. The date is one number, such as
// 20240315 for the 15th of March 2024.
int64_t dayStart(int32_t yyyymmdd);

// A moment as text in the device's own time zone, for logs and reports. `format` is that of strftime: "%H:%M:%S".
std::string timeText(const char* format, time_t moment = std::time(nullptr));
