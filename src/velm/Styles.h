#pragma once
#include <cstdint>

// What components begin with when nothing else is said.
struct Styles {
    static inline int fontSize = 18;
    static inline int buttonStateNum = 2;  // strips in the picture of a button
    static inline uint32_t labelColor = 0xF9F5E0;
    static inline uint32_t buttonLabelColor = 0xF9F5E0;
    static inline uint32_t tipTextColor = 0xE5E1C3;
};
