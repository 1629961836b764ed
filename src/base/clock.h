#pragma once

// The frame clock: stamped once at the start of each frame, before everything else, and read by all that moves.
struct CacheTimer {
    static inline double time = 0;  // milliseconds since the program started
    static inline int frame = 0;    // frames begun

    static double GetTimer() { return time; }
    static void stamp(double milliseconds) {
        time = milliseconds;
        ++frame;
    }
};
