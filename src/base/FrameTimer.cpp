#include "base/FrameTimer.h"

#include "base/report.h"

#include <algorithm>
#include <map>

FrameTimer::FrameTimer(Ticks ticks, int period) {
    if (ticks == Frames) doFrameLoop(1, &FrameTimer::tick);
    else doLoop(period, &FrameTimer::tick);
}

void FrameTimer::add(int delay, int repeat, Callback callback, Callback overback) {
    remove(callback);
    entries_.push_back(std::make_shared<Entry>(Entry{delay, delay, repeat, std::move(callback), std::move(overback)}));
}

void FrameTimer::remove(const Callback& callback) {
    std::erase_if(entries_, [&](const auto& entry) { return entry->callback == callback; });
}

void FrameTimer::dispose() {
    clearTimer(&FrameTimer::tick);
    entries_.clear();
}

// Counts one tick, and runs the callbacks that are due. A callback may add and remove entries, its own one too. So the
// loop goes over a copy of the list and looks whether the entry is still in the list.
void FrameTimer::tick() {
    std::erase_if(entries_, [](const auto& entry) { return !entry->callback.alive(); });
    auto isListed = [this](const auto& entry) { return std::ranges::find(entries_, entry) != entries_.end(); };
    for (const auto& entry : std::vector(entries_)) {
        if (!isListed(entry)) continue;
        --entry->ticksLeft;
        if (entry->ticksLeft > 0) continue;
        entry->ticksLeft = entry->delay;
        guarded("frame timer", [&] { entry->callback(); });

        bool isEndless = entry->repeat <= 0;
        if (!isListed(entry) || isEndless) continue;
        --entry->repeat;
        if (entry->repeat > 0) continue;
        std::erase(entries_, entry);
        guarded("frame timer", [&] { entry->overback(); });
    }
}

namespace {

using TimersByName = std::map<std::string, std::shared_ptr<FrameTimer>>;
TimersByName frameTimers, periodTimers;
// Timers that can't be found by name any more. They keep running, because other code may hold a reference to them.
std::vector<std::shared_ptr<FrameTimer>> freedTimers;

FrameTimer& findOrMake(TimersByName& timers, const std::string& name, FrameTimer::Ticks ticks) {
    auto& timer = timers[name];
    if (!timer) timer = make<FrameTimer>(ticks);
    return *timer;
}

}  // namespace

FrameTimer& FrameTimerManager::getInstance(const std::string& name) {
    return findOrMake(frameTimers, name, FrameTimer::Frames);
}
FrameTimer& FrameTimerManager::getTimer(const std::string& name) {
    return findOrMake(periodTimers, name, FrameTimer::Periods);
}
void FrameTimerManager::freeInstance(const std::string& name) {
    freedTimers.push_back(std::exchange(frameTimers[name], {}));
}
void FrameTimerManager::freeTimer(const std::string& name) {
    freedTimers.push_back(std::exchange(periodTimers[name], {}));
}
void FrameTimerManager::dispose() {
    frameTimers.clear();
    periodTimers.clear();
    freedTimers.clear();
}
