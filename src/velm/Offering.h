#pragma once

// While such a guard lives, the game opens windows by itself, without a request of the player. These windows get
// `isOffered`: they are closed again when the player doesn't look at them. Windows that he has opened himself stay
// open.
struct Offering {
    [[nodiscard]] Offering() { ++all; }
    ~Offering() { --all; }
    static inline int all = 0;  // the number of living guards
};
