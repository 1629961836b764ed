#pragma once
#include "base/Rows.h"

#include <string_view>

// Code that takes bytes from outside, and is searched for bytes that break it: tools/fuzz. The folder of a target's
// name holds bytes worth keeping. They run with the other tests. Each returns what was wrong, or nothing.
struct Target : Rows<Target, std::string, std::string (*)(std::string_view input)> {
    using Rows::Rows;
    using Run = std::string (*)(std::string_view input);
};
