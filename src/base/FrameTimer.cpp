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

// Those who are called may remove others and themselves, or add them anew.
void FrameTimer::tick() {
    std::erase_if(entries_, [](const auto& entry) { return !entry->callback.alive(); });
    auto isThere = [this](const auto& entry) { return std::ranges::find(entries_, entry) != entries_.end(); };
    for (const auto& entry : std::vector(entries_)) {
        if (!isThere(entry) || --entry->counter > 0) continue;
        entry->counter = entry->delay;
        guarded("frame timer", [&] { entry->callback(); });
        if (!isThere(entry) || entry->repeat <= 0 || --entry->repeat > 0) continue;
        std::erase(entries_, entry);
        guarded("frame timer", [&] { entry->overback(); });
    }
}

namespace {

using Named = std::map<std::string, std::shared_ptr<FrameTimer>>;
Named frameTimers, periodTimers;
std::vector<std::shared_ptr<FrameTimer>> freed;  // nobody finds them any more, but they tick on for those who did

FrameTimer& shared(Named& timers, const std::string& name, FrameTimer::Ticks ticks) {
    auto& timer = timers[name];
    if (!timer) timer = make<FrameTimer>(ticks);
    return *timer;
}

}  // namespace

FrameTimer& FrameTimerManager::getInstance(const std::string& name) {
    return shared(frameTimers, name, FrameTimer::Frames);
}
FrameTimer& FrameTimerManager::getTimer(const std::string& name) {
    return shared(periodTimers, name, FrameTimer::Periods);
}
void FrameTimerManager::freeInstance(const std::string& name) { freed.push_back(std::exchange(frameTimers[name], {})); }
void FrameTimerManager::freeTimer(const std::string& name) { freed.push_back(std::exchange(periodTimers[name], {})); }
void FrameTimerManager::dispose() {
    frameTimers.clear();
    periodTimers.clear();
    freed.clear();
}
