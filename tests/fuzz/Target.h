#pragma once
#include <map>
#include <string>
#include <string_view>

// Code that takes bytes from outside, and is searched for bytes that break it: tools/fuzz. The folder of a target's
// name holds bytes worth keeping. They run with the other tests.
struct Target {
    // What was wrong, or nothing.
    using Run = std::string (*)(std::string_view input);
    Target(const char* name, Run run) { all()[name] = run; }
    static std::map<std::string, Run>& all() {
        static std::map<std::string, Run> targets;
        return targets;
    }
};
