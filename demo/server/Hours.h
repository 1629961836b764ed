#pragma once
#include "base/calendar.h"
#include "base/lists.h"
#include "Server.h"

namespace demo {

// Seconds until a time of the present day. `hhmm` is written as in tables: 930 is 9:30. Negative if this time is over.
inline int32_t secondsUntil(const Server& server, int32_t hhmm) {
    int32_t hours = hhmm / 100, minutes = hhmm % 100;
    return Server::startOf(server.date()) + hours * 3600 + minutes * 60 - server.seconds();
}

// Seconds until `close`, if the present time is between `open` and `close`. Otherwise 0.
inline int32_t leftOf(const Server& server, int32_t open, int32_t close) {
    bool hasOpened = secondsUntil(server, open) <= 0;
    return hasOpened ? std::max(0, secondsUntil(server, close)) : 0;
}

// Seconds that an activity still lasts today, or 0 if it isn't on. `row` is its row in the table "activity". An
// activity takes place for the first time on a certain day after the opening of the server, or after the merging of
// servers, and then on certain days of the week.
inline int32_t activityLeft(const Server& server, const Value& row) {
    bool isMerged = server.mergeDay() && row["hefu_day"].size();
    int32_t today = isMerged ? server.mergeDay() : server.day();
    int32_t firstDay = row[isMerged ? "hefu_day" : "kaifu_day"][0].i();
    bool isOnThisWeekDay = has(row["open_week"].items(), Calendar(server.now()).weekDay);
    bool isOnToday = today == firstDay || (today > firstDay && isOnThisWeekDay);
    const Value& hours = row["open_time"];
    return isOnToday ? leftOf(server, hours[0].i(), hours[1].i()) : 0;
}

}  // namespace demo
