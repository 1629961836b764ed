#pragma once
#include "base/calendar.h"
#include "base/lists.h"
#include "Server.h"

namespace demo {

// Seconds that a window of the day still lasts, both ends as 930 for 9:30; 0 outside of it.
inline int32_t leftOf(const Server& server, int32_t open, int32_t close) {
    auto seconds = [](int32_t hhmm) { return hhmm / 100 * 3600 + hhmm % 100 * 60; };
    Calendar now(server.now());
    int32_t clock = now.hours * 3600 + now.minutes * 60 + now.seconds;
    return clock >= seconds(open) && clock < seconds(close) ? seconds(close) - clock : 0;
}

// The same of an activity: it is on on the first day of its calendar, and from then on by the days of the week.
inline int32_t activityLeft(const Server& server, const Value& row) {
    bool isMerged = server.mergeDay() && row["hefu_day"].size();
    int32_t today = isMerged ? server.mergeDay() : server.day();
    int32_t first = row[isMerged ? "hefu_day" : "kaifu_day"][0].i(), weekDay = Calendar(server.now()).weekDay;
    bool isOn = today == first || (today > first && has(row["open_week"].items(), weekDay));
    return isOn ? leftOf(server, row["open_time"][0].i(), row["open_time"][1].i()) : 0;
}

}  // namespace demo
