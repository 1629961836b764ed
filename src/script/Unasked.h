#pragma once

// While one lives, the game does something that the player hasn't asked for: he has no money for it (MoneyUtil),
// nothing is offered to him for sale, and of his things he only puts on what comes off again.
struct Unasked {
    Unasked() { ++all; }
    ~Unasked() { --all; }
    static inline int all = 0;
};
