#pragma once
#include "base/callback.h"
#include "base/event.h"

#include <vector>

// The callbacks of one event, which run() calls in the order in which they were added.
//  - Adding the same callback again changes nothing.
//  - An exception in one callback doesn't keep the others from being called.
//  - A callback that is added during run() is still called by that run().
//  - After clear() a run() that has begun still calls the remaining callbacks.
class Listeners {
public:
    void add(Callback callback);
    void remove(const Callback& callback);
    void clear();
    // `what` names the event in error reports. For `input` and `asked` see Callback::run().
    void run(std::string_view what, const void* input, double asked = Callback::unasked);
    // Calls the callbacks with these values. It is used for callbacks that Owner::then() has returned, and run() for
    // listeners of events. A callback with fewer parameters gets only the first values.
    template <class... T> void send(std::string_view what, const T&... values) {
        const Arg args[] = {Arg::to(values)..., {}};
        Args given(args, sizeof...(T));
        run(what, &given);
    }
    bool empty() const;

private:
    std::shared_ptr<std::vector<Callback>> callbacks_;  // shared, because run() keeps its list when clear() is called
    int running_ = 0;                                   // the number of run() calls on the call stack
};

// True if the event has at least one listener.
bool isHeard(Event event);
