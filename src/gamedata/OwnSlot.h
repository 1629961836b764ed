#pragma once
#include <cstdint>

// What goes out names a slot of the player by this: in the siege it has another number, see usualSlot().
struct OwnSlot {
    OwnSlot() = default;
    OwnSlot(int32_t usual);  // NOLINT: so that nobody has to think of it
    int32_t told = 0;
};
