#pragma once
#include "base/calendar.h"
#include "base/lists.h"
#include "Server.h"

namespace demo {

// Seconds until a time of this day, as 930 for 9:30; negative when it is over.
inline int32_t secondsUntil(const Server& server, int32_t hhmm) {
    return Server::startOf(server.date()) + hhmm / 100 * 3600 + hhmm % 100 * 60 - server.seconds();
}

// Seconds that a window of the day still lasts; 0 outside of it.
inline int32_t leftOf(const Server& server, int32_t open, int32_t close) {
    return secondsUntil(server, open) <= 0 ? std::max(0, secondsUntil(server, close)) : 0;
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
