#pragma once
#include <cstdint>

// What goes out names a slot of the player by this: the number becomes the one that it has where he is. In the siege he
// has a bag and equipment of their own, and `usualSlot` reads their numbers.
struct OwnSlot {
    OwnSlot() = default;
    OwnSlot(int32_t usual);  // NOLINT: so that nobody has to think of it
    int32_t told = 0;
};
