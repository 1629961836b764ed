#pragma once
#include "base/clock.h"
#include "base/maps.h"

#include <cstdint>
#include <map>

// The ids of things that the character avoids for some time when he gathers, picks up or fights automatically. After
// that he tries again: another player may have left the plant, the way may be free, or the id may belong to another
// thing.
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
