#pragma once
#include <map>
#include <string>
#include <string_view>

// Code that takes bytes from outside, and is searched for bytes that break it:
//   cmake --preset fuzz && cmake --build --preset fuzz && build-fuzz/tests/fuzz tests/fuzz/NAME -max_total_time=60
// The folder holds bytes worth keeping. They run with the other tests.
struct Target {
    // What was wrong, or nothing.
    using Run = std::string (*)(std::string_view input);
    Target(const char* name, Run run) { all()[name] = run; }
    static std::map<std::string, Run>& all() {
        static std::map<std::string, Run> targets;
        return targets;
    }
};
