#pragma once
#include "base/owner.h"

#include <string>
#include <vector>

// Runs callbacks after a number of ticks. With Frames a tick is one frame, with Periods it is `period` milliseconds.
class FrameTimer : public Owner {
public:
    enum Ticks { Frames, Periods };
    explicit FrameTimer(Ticks ticks = Frames, int period = 1000);

    // Runs `callback` every `delay` ticks, `repeat` times. 0 repeats it until it is removed. `overback` runs after the
    // last repetition. Adding a callback a second time replaces its first entry.
    void add(int delay, int repeat, Callback callback, Callback overback = {});
    void remove(const Callback& callback);
    void dispose();

private:
    struct Entry {
        int delay, ticksLeft, repeat;
        Callback callback, overback;
    };
    void tick();

    std::vector<std::shared_ptr<Entry>> entries_;
};

// Frame timers that any code gets by name, so that several features can share one. getInstance() gives timers that
// count frames, getTimer() timers that count seconds. All are destroyed when the game session ends.
struct FrameTimerManager {
    static FrameTimer& getInstance(const std::string& name = "default");
    static FrameTimer& getAntiSleepTimer() { return getInstance("AntiSleep"); }
    static FrameTimer& getTimer(const std::string& name = "default");
    static void freeInstance(const std::string& name = "default");
    static void freeTimer(const std::string& name = "default");
    static void dispose();
};
