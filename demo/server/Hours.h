#pragma once
#include "base/calendar.h"
#include "Server.h"

namespace demo {

// Seconds that a window of the day still lasts, both ends as 930 for 9:30; 0 outside of it.
inline int32_t leftOf(const Server& server, int32_t open, int32_t close) {
    auto seconds = [](int32_t hhmm) { return hhmm / 100 * 3600 + hhmm % 100 * 60; };
    Calendar now(server.now());
    int32_t clock = now.hours * 3600 + now.minutes * 60 + now.seconds;
    return clock >= seconds(open) && clock < seconds(close) ? seconds(close) - clock : 0;
}

}  // namespace demo
