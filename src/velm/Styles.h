#pragma once
#include <cstdint>

// The default look of components.
struct Styles {
    static inline int fontSize = 18;
    static inline int buttonStateNum = 2;  // the number of strips in a button's picture, see UIButton
    static inline uint32_t labelColor = 0xF9F5E0;
    static inline uint32_t buttonLabelColor = 0xF9F5E0;
    static inline uint32_t tipTextColor = 0xE5E1C3;
};
