#pragma once
#include "base/callback.h"

#include <vector>

// Who listens to one thing, in the order of their coming. Coming twice changes nothing; one that fails doesn't stop
// the others; whoever comes while they run is still called; clearing lets a running walk come to its end.
class Listeners {
public:
    void add(Callback callback);
    void remove(const Callback& callback);
    void clear();
    void run(const char* what, const void* input);
    bool empty() const;

private:
    std::shared_ptr<std::vector<Callback>> all_;  // a walk keeps the list that it began with
    int running_ = 0;
};
