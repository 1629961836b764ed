#pragma once
#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

// Numbers from files, formulas and scripts, cut to whole ones without undefined behaviour: what isn't a number gives 0,
// what is too large the nearest that fits.
inline int32_t toInt(double value) {
    if (std::isnan(value)) return 0;
    if (value >= std::numeric_limits<int32_t>::max()) return std::numeric_limits<int32_t>::max();
    if (value <= std::numeric_limits<int32_t>::min()) return std::numeric_limits<int32_t>::min();
    return static_cast<int32_t>(value);
}

// Divisors that come from data may be 0.
inline int32_t divide(int32_t value, int32_t by) {
    return by == 0 ? 0 : by == -1 ? static_cast<int32_t>(0u - static_cast<uint32_t>(value)) : value / by;
}
inline int32_t remainder(int32_t value, int32_t by) { return by == 0 || by == -1 ? 0 : value % by; }

// The number that a text holds (decimal, or hexadecimal after "0x" or "#"); `otherwise` when it holds none.
double toNumber(std::string_view text, double otherwise = 0);
// A switch given as text: "", "0" and "false" are off.
bool toFlag(std::string_view text);

// The shortest text that reads back as the same number; whole numbers without a point.
std::string numberText(double value);

// Ids of roles, items and guilds as text: base 36, exact for all 64 bits.
std::string idText(int64_t id);
int64_t idFromText(std::string_view text);
