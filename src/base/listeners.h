#pragma once
#include "base/callback.h"
#include "base/event.h"

#include <vector>

// Who listens to one thing, in the order of their coming. Coming twice changes nothing; one that fails doesn't stop
// the others; whoever comes while they run is still called; clearing lets a running walk come to its end.
class Listeners {
public:
    void add(Callback callback);
    void remove(const Callback& callback);
    void clear();
    void run(std::string_view what, const void* input, double asked = Callback::unasked);
    // For callbacks that Owner::then() made: each takes as many of the values as it has parameters for.
    template <class... T> void send(std::string_view what, const T&... values) {
        const Arg args[] = {Arg::to(values)..., {}};
        Args given(args, sizeof...(T));
        run(what, &given);
    }
    bool empty() const;

private:
    std::shared_ptr<std::vector<Callback>> all_;  // a walk keeps the list that it began with
    int running_ = 0;
};

// Whether anybody listens to it.
bool isHeard(Event event);
