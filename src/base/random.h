#pragma once
#include <random>

// From 0 to 1, for what only has to look random.
inline float chance() {
    static std::minstd_rand source;
    return std::uniform_real_distribution<float>()(source);
}
