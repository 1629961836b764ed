#pragma once
#include <cstdint>

class Animal;

// The numbers that fly up from somebody who is hurt or healed. `kind` is the server's, `other` who did it.
struct Hurteff {
    enum Kind : int32_t {
        Silent,
        Plain,
        Heavy,
        Prestige,   // one of a lower rank is held down
        Lucky = 5,  // with all his attack
        Dodged,
        Magic = 8,
        Killed,
        Weaker,  // by his class
        Stronger,
        Exp = 1001,
        Shield,
    };
    static void play(const Animal& animal, int64_t value, int32_t kind, int64_t other);
};
