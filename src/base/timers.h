#pragma once
#include "base/callback.h"

// The one scheduler of what runs later or again and again. Each callback has one timer at most. Everyone reaches it
// through doOnce, doLoop, doFrameOnce, doFrameLoop and clearTimer of Owner.
struct TimerManager {
    static inline unsigned timeDelay = 17;  // milliseconds between the last two passes
    static inline int _currFrame = 0;       // passes so far

    static void create(int delay, bool repeat, bool frames, Callback callback);
    static void clearTimer(const Callback& callback);
    static int count();

    // Once a frame, after the frame clock was stamped. A loop that fell behind runs once for each missed period.
    static void pass();
    // After a return from the background: loops go on from now and don't make up what they missed.
    static void activate();
    static void dispose();
};
