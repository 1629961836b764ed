#include "config/GlobalConfig.h"

#include "base/clock.h"

#include <chrono>
#include <limits>

void GlobalConfig::serverTime(int64_t milliseconds) {
    // The time that the server sends is rounded down to seconds, and some more time has passed on the way. So the
    // client's own clock is usually ahead by less than `usualDelay`, and more exact. Then it isn't changed.
    constexpr int64_t usualDelay = 2000;
    int64_t ahead = serverTime() - milliseconds;
    bool isExact = stamp_ && ahead >= 0 && ahead <= usualDelay;
    // Lets the clock run on when there is no connection (`milliseconds` is 0). If it changed to the device's own clock,
    // which may be wrong, countdowns would jump.
    if (milliseconds && !isExact) offset_ = static_cast<double>(milliseconds) - CacheTimer::time;
    stamp_ = milliseconds;
}

int64_t GlobalConfig::serverTime() {
    using namespace std::chrono;
    if (!offset_) {
        auto device = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
        offset_ = static_cast<double>(device) - CacheTimer::time;
    }
    return static_cast<int64_t>(CacheTimer::time + offset_);
}

int32_t GlobalConfig::date() {
    constexpr int64_t afterMidnight = 5100;
    Calendar now(serverTime() - afterMidnight);
    return now.year * 10000 + now.month * 100 + now.day;
}

int32_t GlobalConfig::secondsAfter(int64_t wait) {
    constexpr int64_t last = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(std::clamp<int64_t>(serverTime() / 1000 + wait, 0, last));
}

int32_t GlobalConfig::daojishi(int64_t targetSeconds) { return static_cast<int32_t>(targetSeconds - serverSeconds()); }
