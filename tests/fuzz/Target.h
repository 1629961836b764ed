#pragma once
#include "base/Rows.h"

#include <string_view>

// Code that reads bytes from outside, for example from the network. tools/fuzz searches for inputs that break it. The
// folder with the target's name contains interesting inputs, which also run with the other tests. The function returns
// what was wrong, or an empty text.
struct Target : Rows<Target, std::string, std::string (*)(std::string_view input)> {
    using Rows::Rows;
    using Run = std::string (*)(std::string_view input);
};
