/*
 * Keeps timers sorted by time and indexed by name, so that setting one again replaces it.
 */
#include "Timers.h"

namespace demo {

void Timers::put(int64_t time, std::string name, std::function<void()> run) {
    auto timer = timers_.emplace(time, Timer{name, std::move(run)});
    auto [entry, isNew] = byName_.try_emplace(std::move(name), timer);
    if (isNew) return;
    timers_.erase(entry->second);
    entry->second = timer;
}

std::function<void()> Timers::take(int64_t now) {
    if (timers_.empty() || timers_.begin()->first > now) return {};
    Timer due = std::move(timers_.extract(timers_.begin()).mapped());
    // A name left behind would make a later put() erase through an invalid iterator.
    byName_.erase(due.name);
    return std::move(due.run);
}

}  // namespace demo
