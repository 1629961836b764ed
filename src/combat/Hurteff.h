#pragma once
#include <cstdint>

class Animal;

// The numbers and words that fly up from a role that is hurt, healed or rewarded.
struct Hurteff {
    // The kind of a blow, as the server sends it.
    enum Kind : int32_t {
        Silent,
        Plain,
        Heavy,      // a critical hit
        Prestige,   // stronger, because the attacker has a higher prestige
        Lucky = 5,  // done with the highest attack value
        Dodged,
        Magic = 8,
        Killed,    // killed with a single blow
        Weaker,    // weakened, because the target's class is stronger
        Stronger,  // resisted by the target's class
        Exp = 1001,
        Shield,
    };
    // `other` is the id of the attacker. A negative `value` heals.
    static void play(const Animal& animal, int64_t value, int32_t kind, int64_t other);
};
