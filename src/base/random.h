#pragma once
#include <random>

// Programs seed it at their start; tests see the same row each time.
inline std::minstd_rand randomRow;

// From 0 to 1, for what only has to look random.
inline float chance() { return std::uniform_real_distribution<float>()(randomRow); }
