#pragma once
#include <random>

// The random number generator. The game and the server seed it when they start. Tests don't, so they get the same
// numbers each time.
inline std::minstd_rand randomRow;

// Returns a random number from 0 to 1. It is used for visual effects, movements and similar things.
inline float chance() { return std::uniform_real_distribution<float>()(randomRow); }
