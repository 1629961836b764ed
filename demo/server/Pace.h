#pragma once
#include <algorithm>
#include <cstdint>

namespace demo {

// Limits how often a player can do something, such as sending a command. A slow connection may deliver several commands
// at the same moment. They are allowed if he could have sent them within the last `heldUp` milliseconds.
class Pace {
public:
    bool isDue(int64_t now) const { return next_ <= now; }
    // Returns whether the player may do it now, and then counts it. `pause` is the shortest time between two actions,
    // in milliseconds.
    bool allows(int64_t now, int64_t pause, int64_t heldUp = 1000) {
        if (!isDue(now)) return false;
        next_ = std::max(next_, now - heldUp) + pause;
        return true;
    }

private:
    int64_t next_ = 0;
};

}  // namespace demo
