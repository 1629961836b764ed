#pragma once
#include "Thing.h"

namespace demo {

// Whoever counts how much players do to monsters enters himself at the end of his file.
struct OnHurt {
    using Run = void (*)(Living& target, int64_t damage, Player& by);
    explicit OnHurt(Run run) { all().push_back(run); }
    static std::vector<Run>& all() {
        static std::vector<Run> all;
        return all;
    }
};

}  // namespace demo
