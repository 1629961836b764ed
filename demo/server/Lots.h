#pragma once
#include <algorithm>
#include <cstdint>
#include <numeric>
#include <optional>
#include <random>
#include <vector>

namespace demo {

// Draws for prizes. They have a source of their own, so that nothing in the scenes changes with them. Nobody can reckon
// what comes next, however many he has seen; only tests ask for the same ones again.
class Lots {
public:
    using result_type = std::mt19937::result_type;
    static constexpr result_type min() { return std::mt19937::min(); }
    static constexpr result_type max() { return std::mt19937::max(); }
    result_type operator()() { return again_ ? (*again_)() : device_(); }
    void seed(uint32_t seed) { again_.emplace(seed); }

private:
    std::random_device device_;
    std::optional<std::mt19937> again_;
};
inline Lots& lots() {
    static Lots source;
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
