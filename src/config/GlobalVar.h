#pragma once
#include "base/value.h"

// What one login leaves to the next.
struct GlobalVar {
    static inline Value severObj;             // the list's entry of the chosen server
    static inline bool returnXuanFu = false;  // the next login begins with the choice of the server
    static inline bool returnRole = false;    // the same account goes straight back to its characters
};
