#pragma once
#include "base/clock.h"
#include "base/maps.h"

#include <cstdint>
#include <map>

// Things that he goes to no more for a while, by their numbers. Never for ever: who is at one leaves it, who stands in
// the way moves on, and another one may have its number by then.
class LeftOut {
public:
    enum HowLong { Moment = 6, Minute = 60 };  // seconds
    void add(int64_t thing, HowLong wait = Moment) { until_[thing] = CacheTimer::GetTimer() + int{wait} * 1000; }
    bool has(int64_t thing) const { return valueIn(until_, thing) > CacheTimer::GetTimer(); }
    void erase(int64_t thing) { until_.erase(thing); }
    void clear() { until_.clear(); }
    const std::map<int64_t, double>& all() const { return until_; }

private:
    std::map<int64_t, double> until_;
};
