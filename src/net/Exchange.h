#pragma once
#include "base/Hook.h"

#include <cstdint>

// For who watches what the server is asked and when it answers.
struct Exchange {
    // A command was given whose answer has this id, and somebody listens for it. While the link is lost none comes.
    static inline Hook<void(int32_t answer)> asked{"asked"};
    static inline Hook<void(int32_t answer)> came{"came"};  // before those who listen hear of it
    // The link is back. What was asked before will never be answered.
    static inline Hook<void()> lost{"lost"};
};
