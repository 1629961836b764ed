#pragma once
#include <random>

// The random number generator. The game and the server seed it when they start. Tests don't, so they get the same
// numbers each time.
inline std::minstd_rand randomRow;

// A random number from 0 to 1, for effects and movements.
inline float chance() { return std::uniform_real_distribution<float>()(randomRow); }
