#include "config/GlobalConfig.h"

#include "base/clock.h"

#include <chrono>
#include <limits>

// Stamps are cut to whole seconds, and have been on their way for a while: a clock that is a little ahead knows it
// better, once it was set by one. It also goes on without one: while the link is lost, what counts down mustn't follow
// a device whose clock is wrong.
void GlobalConfig::serverTime(int64_t milliseconds) {
    int64_t ahead = serverTime() - milliseconds;
    if (milliseconds && (!stamp_ || ahead < 0 || ahead > 2000))
        ahead_ = static_cast<double>(milliseconds) - CacheTimer::time;
    stamp_ = milliseconds;
}

int64_t GlobalConfig::serverTime() {
    using namespace std::chrono;
    if (!ahead_) {
        auto device = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
        ahead_ = static_cast<double>(device) - CacheTimer::time;
    }
    return static_cast<int64_t>(CacheTimer::time + ahead_);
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
