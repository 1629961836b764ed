#include "base/FrameTimer.h"

#include "base/report.h"

#include <algorithm>
#include <map>

FrameTimer::FrameTimer(Ticks ticks, int period) {
    if (ticks == Frames) doFrameLoop(1, &FrameTimer::tick);
    else doLoop(period, &FrameTimer::tick);
}

FrameTimer::Entry* FrameTimer::find(const Callback& callback) {
    auto at = std::ranges::find(entries_, callback, &Entry::callback);
    return at == entries_.end() ? nullptr : &*at;
}

void FrameTimer::add(int delay, int repeat, Callback callback, Callback overback) {
    remove(callback);
    entries_.push_back({delay, delay, repeat, std::move(callback), std::move(overback)});
}

void FrameTimer::remove(const Callback& callback) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.callback == callback; });
}

void FrameTimer::dispose() {
    clearTimer(&FrameTimer::tick);
    entries_.clear();
}

// Those who are called may add and remove others, so the due ones are noted first and looked up again.
void FrameTimer::tick() {
    std::erase_if(entries_, [](const Entry& entry) { return !entry.callback.alive(); });
    std::vector<Callback> due;
    for (Entry& entry : entries_)
        if (--entry.counter <= 0) entry.counter = entry.delay, due.push_back(entry.callback);
    for (const Callback& callback : due) {
        if (!find(callback)) continue;
        guarded("frame timer", [&] { callback(); });
        Entry* entry = find(callback);
        if (!entry || entry->repeat <= 0 || --entry->repeat > 0) continue;
        Callback overback = std::move(entry->overback);
        remove(callback);
        guarded("frame timer", [&] { overback(); });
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
