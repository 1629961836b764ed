#pragma once
#include "base/owner.h"

#include <string>
#include <vector>

// Counts ticks, not milliseconds: a tick is a frame, or one period of a clock. Whoever waits is called each `delay`
// ticks, `repeat` times or without end.
class FrameTimer : public Owner {
public:
    enum Ticks { Frames, Periods };
    explicit FrameTimer(Ticks ticks = Frames, int period = 1000);

    // Adding a callback again starts its count anew. `overback` is called after the last of a limited number of calls.
    void add(int delay, int repeat, Callback callback, Callback overback = {});
    void remove(const Callback& callback);
    void dispose();

private:
    struct Entry {
        int delay, counter, repeat;
        Callback callback, overback;
    };
    void tick();

    std::vector<std::shared_ptr<Entry>> entries_;
};

// The timers that several share by name. They end with the game session.
struct FrameTimerManager {
    static FrameTimer& getInstance(const std::string& name = "default");
    static FrameTimer& getAntiSleepTimer() { return getInstance("AntiSleep"); }
    static FrameTimer& getTimer(const std::string& name = "default");
    static void freeInstance(const std::string& name = "default");
    static void freeTimer(const std::string& name = "default");
    static void dispose();
};
