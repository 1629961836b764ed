#include "Timers.h"

namespace demo {

void Timers::put(int64_t time, std::string name, std::function<void()> run) {
    auto timer = all_.emplace(time, Timer{name, std::move(run)});
    auto [known, isNew] = byName_.try_emplace(std::move(name), timer);
    if (!isNew) all_.erase(std::exchange(known->second, timer));
}

std::function<void()> Timers::take(int64_t now) {
    if (all_.empty() || all_.begin()->first > now) return {};
    Timer due = std::move(all_.extract(all_.begin()).mapped());
    byName_.erase(due.name);
    return std::move(due.run);
}

}  // namespace demo
