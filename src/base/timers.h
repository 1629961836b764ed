#pragma once
#include "base/callback.h"

// Runs all timers of the game. Other code sets them by the functions doOnce, doLoop, doFrameOnce, doFrameLoop and
// clearTimer of its class Owner. Each callback has at most one timer.
struct TimerManager {
    static inline unsigned timeDelay = 17;  // milliseconds between the last two calls of pass()
    static inline int _currFrame = 0;       // how often pass() was called

    // Sets a timer that runs `callback` once, or again and again if `repeat` is true. `delay` is a number of frames if
    // `frames` is true, and of milliseconds otherwise.
    static void create(int delay, bool repeat, bool frames, Callback callback);
    static void clearTimer(const Callback& callback);
    static int count();

    // Runs the timers that are due. Called once a frame, after CacheTimer::time was set. If a frame took longer than
    // the period of a repeating timer, the timer runs once for each missed period.
    static void pass();
    // Called when the game returns from the background. The runs of repeating timers that were missed meanwhile are
    // skipped.
    static void activate();
    static void dispose();
};
