#pragma once

// The time of the current frame. It is set once at the start of each frame, so that all animations in a frame use the
// same time.
struct CacheTimer {
    static inline double time = 0;  // milliseconds since the program started
    static inline int frame = 0;    // the number of frames that have begun

    static double GetTimer() { return time; }
    static void stamp(double milliseconds) {
        time = milliseconds;
        ++frame;
    }
};
