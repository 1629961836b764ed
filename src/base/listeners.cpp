#include "base/listeners.h"

#include "base/report.h"

#include <algorithm>

void Listeners::add(Callback callback) {
    if (!all_) all_ = std::make_shared<std::vector<Callback>>();
    if (!running_) std::erase_if(*all_, [](const Callback& c) { return !c.alive(); });
    if (std::ranges::find(*all_, callback) == all_->end()) all_->push_back(std::move(callback));
}

// A walk counts its way through the list, so what it may still reach is silenced and not taken out.
void Listeners::remove(const Callback& callback) {
    if (!all_) return;
    if (!running_) std::erase(*all_, callback);
    else std::ranges::replace(*all_, callback, Callback());
}

void Listeners::clear() { all_.reset(); }

void Listeners::run(std::string_view what, const void* input, double asked) {
    auto all = all_;
    if (!all) return;
    ++running_;
    for (size_t i = 0; i < all->size(); ++i) {
        if (!(*all)[i].alive()) continue;
        Callback callback = (*all)[i];  // the list may grow while it runs
        auto size = std::ssize(*all);
        guarded(what, [&] { callback.run(input, asked); });
        // One that has left and come again keeps its place, or it would be called without end.
        auto again = std::find(all->begin() + size, all->end(), callback);
        if (again != all->end()) std::swap((*all)[i], *again);
    }
    --running_;
}

bool Listeners::empty() const {
    return !all_ || std::ranges::none_of(*all_, [](const Callback& c) { return c.alive(); });
}
