#pragma once
#include "base/value.h"

#include <string_view>

// Passes events of the game, such as "start", "login" and "mission", to a module for statistics or advertising. The
// game contains no such module, so that nothing is recorded or sent.
struct Analytics {
    static void tell(std::string_view event, const Value& details = {}) {
        if (module) module(event, details);
    }
    static inline void (*module)(std::string_view event, const Value& details) = nullptr;
};
