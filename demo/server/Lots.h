#pragma once
#include <algorithm>
#include <cstdint>
#include <numeric>
#include <random>
#include <vector>

namespace demo {

// Draws for prizes. They have a source of their own, so that nothing in the scenes changes with them.
inline std::mt19937& lots() {
    static std::mt19937 source{std::random_device{}()};
    return source;
}
// One of so many, from 0.
inline int32_t pick(size_t count) {
    return std::uniform_int_distribution<int32_t>(0, static_cast<int32_t>(count) - 1)(lots());
}
// Some of so many, each of them once.
inline std::vector<int32_t> pickSome(size_t count, size_t some) {
    std::vector<int32_t> all(count);
    std::iota(all.begin(), all.end(), 0);
    std::ranges::shuffle(all, lots());
    all.resize(std::min(count, some));
    return all;
}

}  // namespace demo
