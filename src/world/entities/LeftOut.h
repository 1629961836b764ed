#pragma once
#include "base/clock.h"
#include "base/maps.h"

#include <cstdint>
#include <limits>
#include <map>

// Things that he goes to no more, by their numbers.
class LeftOut {
public:
    void add(int64_t thing) { until_[thing] = std::numeric_limits<double>::infinity(); }
    // It is about to go, and another one may have its number then.
    void addUntilGone(int64_t thing) {
        constexpr double toLeave = 5000;  // milliseconds
        until_[thing] = CacheTimer::GetTimer() + toLeave;
    }
    bool has(int64_t thing) const { return valueIn(until_, thing) > CacheTimer::GetTimer(); }
    void erase(int64_t thing) { until_.erase(thing); }
    void clear() { until_.clear(); }
    const std::map<int64_t, double>& all() const { return until_; }

private:
    std::map<int64_t, double> until_;
};
