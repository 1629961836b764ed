#pragma once

// Keeps the game from spending money in steps that the player hasn't asked for. While an object of this class exists,
// MoneyUtil finds no money, no shop opens, and only equipment that can be taken off again is put on.
struct SpendsNothing {
    [[nodiscard]] SpendsNothing() { ++all; }
    ~SpendsNothing() { --all; }
    static inline int all = 0;
};
