#pragma once
#include <algorithm>
#include <cstdint>
#include <numeric>
#include <optional>
#include <random>
#include <vector>

namespace demo {

// The random numbers for prizes. They are separate from those of the scenes, so that a draw doesn't change what happens
// there. Players can't predict them. Tests call seed() to get the same numbers each time.
class Lots {
public:
    using result_type = std::mt19937::result_type;
    static constexpr result_type min() { return std::mt19937::min(); }
    static constexpr result_type max() { return std::mt19937::max(); }
    result_type operator()() { return seeded_ ? (*seeded_)() : device_(); }
    void seed(uint32_t seed) { seeded_.emplace(seed); }

private:
    std::random_device device_;
    std::optional<std::mt19937> seeded_;  // only in tests
};
inline Lots& lots() {
    static Lots source;
    return source;
}
// A random index of a list with `count` elements.
inline int32_t pick(size_t count) {
    return std::uniform_int_distribution<int32_t>(0, static_cast<int32_t>(count) - 1)(lots());
}
// Returns `some` different random indexes of a list with `count` elements.
inline std::vector<int32_t> pickSome(size_t count, size_t some) {
    std::vector<int32_t> indexes(count);
    std::iota(indexes.begin(), indexes.end(), 0);
    std::ranges::shuffle(indexes, lots());
    indexes.resize(std::min(count, some));
    return indexes;
}

}  // namespace demo
