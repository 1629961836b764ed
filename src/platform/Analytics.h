#pragma once
#include "base/value.h"

#include <string_view>

// What the makers of statistics and of advertising are told: "start", "login", "mission". No such module is built in,
// so nothing is recorded or sent.
struct Analytics {
    static void tell(std::string_view event, const Value& details = {}) {
        if (module) module(event, details);
    }
    static inline void (*module)(std::string_view event, const Value& details) = nullptr;
};
