#pragma once
#include <string>

// For who watches that only what he has read goes: all that he has agreed to, also by 不再提示.
struct Agreed {
    static inline double ingots = 0;
    static inline std::string text;  // of the question, while his yes is carried out
};
