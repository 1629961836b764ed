#include "base/timers.h"

#include "base/clock.h"
#include "base/report.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace {

struct Timer {
    Callback callback;
    int64_t due;  // a time in milliseconds, or the number of a frame
    int delay;
    bool repeat;
    bool frames;  // `due` and `delay` are frames, not milliseconds
};
std::vector<Timer> timers;
std::vector<Callback> dueCallbacks;  // only used by pass(). It isn't a local variable, so that it keeps its memory
int64_t now;                         // the time of the latest pass(), from which new timers count

int64_t clockOf(const Timer& timer) { return timer.frames ? TimerManager::_currFrame : now; }

Timer* find(const Callback& callback) {
    auto at = std::ranges::find(timers, callback, &Timer::callback);
    return at == timers.end() ? nullptr : &*at;
}

int64_t wallClock() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

// Runs a repeating timer once for each period that has passed. `runs` counts the runs of all timers in this frame, and
// `began` is when the first one began. Returns false when the timers have taken more than a second, so that the frame
// has to go on without the rest.
bool catchUp(const Callback& callback, int64_t began, int& runs) {
    while (true) {
        Timer* timer = find(callback);  // searched again each time, because the callback may clear or replace its timer
        if (!timer || !timer->repeat || timer->due > clockOf(*timer)) return true;
        timer->due += timer->delay;
        guarded("timer", [&] { callback(); });
        ++runs;
        if (runs % 10000 == 0 && wallClock() - began > 1000) return false;  // reading the clock each time would be slow
    }
}

}  // namespace

void TimerManager::create(int delay, bool repeat, bool frames, Callback callback) {
    clearTimer(callback);
    if (delay < 1) {
        guarded("timer", [&] { callback(); });
        return;
    }
    Timer timer{std::move(callback), 0, delay, repeat, frames};
    timer.due = clockOf(timer) + delay;
    timers.push_back(std::move(timer));
}

void TimerManager::clearTimer(const Callback& callback) {
    std::erase_if(timers, [&](const Timer& t) { return t.callback == callback; });
}

int TimerManager::count() {
    return static_cast<int>(std::ranges::count_if(timers, [](const Timer& t) { return t.callback.alive(); }));
}

void TimerManager::pass() {
    auto time = static_cast<int64_t>(CacheTimer::time);
    timeDelay = static_cast<unsigned>(time - now);
    now = time;
    ++_currFrame;
    std::erase_if(timers, [](const Timer& t) { return !t.callback.alive(); });

    // The callbacks that are due are collected first, because each one may add and clear timers.
    dueCallbacks.clear();
    for (const Timer& timer : timers)
        if (timer.due <= clockOf(timer)) dueCallbacks.push_back(timer.callback);
    int runs = 0;
    int64_t began = wallClock();
    for (const Callback& callback : dueCallbacks) {
        Timer* timer = find(callback);
        if (!timer || timer->due > clockOf(*timer)) continue;  // an earlier callback has cleared or replaced the timer
        if (timer->repeat) {
            bool hasTimeLeft = catchUp(callback, began, runs);
            if (!hasTimeLeft) return;  // the other timers run in the next frame
        } else {
            clearTimer(callback);
            guarded("timer", [&] { callback(); });
        }
    }
}

void TimerManager::activate() {
    now = static_cast<int64_t>(CacheTimer::time);
    for (Timer& timer : timers)
        if (timer.repeat) timer.due = std::max(timer.due, clockOf(timer));
}

void TimerManager::dispose() { timers.clear(); }
