#include "base/owner.h"

#include "base/clock.h"
#include "base/Dead.h"
#include "base/listeners.h"
#include "base/timers.h"

#include <unordered_map>

namespace {

std::unordered_map<std::string_view, Listeners> listeners;  // the key is the event's name
// Ended objects that buryDead() will delete. The list itself is never deleted, because objects are still added to it
// while the static variables are destroyed at the end of the program.
auto& dead = *new Dead;

}  // namespace

std::weak_ptr<const double> Owner::hearing() {
    if (!life_ && !ended_) life_ = std::make_shared<double>(Callback::unasked);
    return life_;
}

void Owner::hears(bool on) { hearsUntil(on ? Callback::unasked : -Callback::unasked); }

void Owner::hearsAnswers() { hearsUntil(CacheTimer::time); }

void Owner::hearsUntil(double asked) {
    if (!hearing().expired()) *life_ = asked;
}

void Owner::end() {
    ended_ = true;
    life_.reset();
}

void Owner::listen(Event event, const Code& code) { listeners[event.name].add({hearing(), code}); }

Callback Owner::later(const Code& code) {
    static const double always = Callback::unasked;
    auto life = hearing().lock();
    return {life ? std::shared_ptr<const double>(life, &always) : nullptr, code};
}

void Owner::wait(int delay, bool repeat, bool frames, Callback callback) {
    TimerManager::create(delay, repeat, frames, std::move(callback));
}

void Owner::forget(const Callback& callback) { TimerManager::clearTimer(callback); }

void raiseEvent(Event event, const void* const* values) {
    auto found = listeners.find(event.name);
    if (found != listeners.end()) found->second.run(event.name, values);
}

bool isHeard(Event event) {
    auto found = listeners.find(event.name);
    return found != listeners.end() && !found->second.empty();
}

void removeEvent(Event event) {
    if (auto found = listeners.find(event.name); found != listeners.end()) found->second.clear();
}

void removeAllEvents() {
    for (auto& [name, list] : listeners) list.clear();
}

std::shared_ptr<Owner> hold(Owner* made) {
    return {made, [](Owner* owner) {
                owner->end();
                dead.add(owner);
            }};
}

void buryDead() { dead.bury(); }
