#pragma once
#include "base/Hook.h"

#include <cstdint>

// For who watches what the server is asked and when it answers.
struct Exchange {
    // A command went out whose answer has this id, and somebody listens for it.
    static inline Hook<void(int32_t answer)> asked{"asked"};
    static inline Hook<void(int32_t answer)> came{"came"};  // before those who listen hear of it
};
