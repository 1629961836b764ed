#pragma once
#include <cstdint>

// For who watches what the server is asked and when it answers.
struct Exchange {
    // A command went out whose answer has this id, and somebody listens for it.
    static inline void (*asked)(int32_t answer) = nullptr;
    static inline void (*came)(int32_t answer) = nullptr;  // before those who listen hear of it
};
