#pragma once
#include "base/value.h"

// Data that is kept when the player leaves the game and logs in again.
struct GlobalVar {
    static inline Value severObj;             // the chosen server, as the list of servers describes it
    static inline bool returnXuanFu = false;  // the next login begins with the list of servers
    static inline bool returnRole = false;    // the next login begins with the list of the account's characters
};
