#pragma once
#include <cstdint>
#include <ctime>
#include <string>

// A moment as the clocks of the game's servers show it: UTC+8, whatever the device says.
struct Calendar {
    Calendar() = default;
    explicit Calendar(int64_t milliseconds);  // since 1970

    int32_t year = 1970, month = 1, day = 1;  // the first is 1
    int32_t hours = 0, minutes = 0, seconds = 0;
    int32_t weekDay = 0;  // 0 is Sunday
};

// When a date began that the servers write as one number, such as 20240315.
int64_t dayStart(int32_t yyyymmdd);

// A moment by the device's own clock, for logs and reports: timeText("%H:%M:%S").
std::string timeText(const char* format, time_t moment = std::time(nullptr));
