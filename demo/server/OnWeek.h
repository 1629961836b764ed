#pragma once
#include "Server.h"

namespace demo {

// What is paid or begins anew each Monday. It runs once a week, as soon as somebody is there.
struct OnWeek {
    using Run = void (*)(Server& server);
    explicit OnWeek(Run run) { all().push_back(run); }
    static std::vector<Run>& all() {
        static std::vector<Run> all;
        return all;
    }
};

// For whoever can't wait for the next one who enters a scene.
void beginWeek(Server& server);

}  // namespace demo
