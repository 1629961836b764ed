#include "config/GlobalConfig.h"

#include "base/clock.h"

#include <chrono>

void GlobalConfig::serverTime(int64_t milliseconds) { stamp_ = milliseconds, stampTime_ = CacheTimer::time; }

int64_t GlobalConfig::serverTime() {
    using namespace std::chrono;
    if (!stamp_) serverTime(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
    return stamp_ + static_cast<int64_t>(CacheTimer::time - stampTime_);
}

int32_t GlobalConfig::daojishi(int64_t targetSeconds) {
    return static_cast<int32_t>(targetSeconds - serverTime() / 1000);
}
