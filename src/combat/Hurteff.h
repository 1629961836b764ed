#pragma once
#include <cstdint>

class Animal;

// The numbers that fly up from somebody who is hurt or healed. `kind` is the server's, `other` who did it.
struct Hurteff {
    enum Kind : int32_t {
        Plain = 1,
        Heavy,
        Prestige,  // one of a lower rank is held down
        Sure = 5,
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
