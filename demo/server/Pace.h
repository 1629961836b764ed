#pragma once
#include <algorithm>
#include <cstdint>

namespace demo {

// Holds what somebody does to a pace. What a slow line has held up may come at once, up to so many milliseconds' worth.
class Pace {
public:
    bool isDue(int64_t now) const { return next_ <= now; }
    // False when it comes too soon behind the last ones. Times are in milliseconds.
    bool allows(int64_t now, int64_t pause, int64_t heldUp = 1000) {
        if (!isDue(now)) return false;
        next_ = std::max(next_, now - heldUp) + pause;
        return true;
    }

private:
    int64_t next_ = 0;
};

}  // namespace demo
