#include "base/listeners.h"

#include "base/report.h"

#include <algorithm>

void Listeners::add(Callback callback) {
    if (!callbacks_) callbacks_ = std::make_shared<std::vector<Callback>>();
    if (!running_) std::erase_if(*callbacks_, [](const Callback& c) { return !c.alive(); });
    if (std::ranges::find(*callbacks_, callback) == callbacks_->end()) callbacks_->push_back(std::move(callback));
}

// While run() goes through the list by index, a removed callback is replaced by an empty one, so that the others keep
// their index.
void Listeners::remove(const Callback& callback) {
    if (!callbacks_) return;
    if (!running_) std::erase(*callbacks_, callback);
    else std::ranges::replace(*callbacks_, callback, Callback());
}

void Listeners::clear() { callbacks_.reset(); }

// Calls all callbacks with `input`, also those that are added meanwhile. If `input` is the answer to a command, `asked`
// is the time at which the command was sent.
void Listeners::run(std::string_view what, const void* input, double asked) {
    auto callbacks = callbacks_;  // keeps the list if a callback calls clear()
    if (!callbacks) return;
    ++running_;
    for (size_t i = 0; i < callbacks->size(); ++i) {
        if (!(*callbacks)[i].alive()) continue;
        Callback callback = (*callbacks)[i];  // a copy, because the list may grow while the callback runs
        auto sizeBefore = std::ssize(*callbacks);
        guarded(what, [&] { callback.run(input, asked); });
        // If the callback has removed itself and added itself again, there is an empty callback at its old place, and
        // it stands at the end of the list, where this loop would call it again and again. So the two change places.
        auto firstAdded = callbacks->begin() + sizeBefore;
        auto addedAgain = std::find(firstAdded, callbacks->end(), callback);
        if (addedAgain != callbacks->end()) std::swap((*callbacks)[i], *addedAgain);
    }
    --running_;
}

bool Listeners::empty() const {
    return !callbacks_ || std::ranges::none_of(*callbacks_, [](const Callback& c) { return c.alive(); });
}
