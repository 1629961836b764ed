#pragma once
#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

// Converts a number from a file, a formula or a script to an integer, without undefined behaviour. The fraction is cut
// off, NaN gives 0, and a number outside of the range gives the nearest integer in it.
inline int32_t toInt(double value) {
    if (std::isnan(value)) return 0;
    if (value >= std::numeric_limits<int32_t>::max()) return std::numeric_limits<int32_t>::max();
    if (value <= std::numeric_limits<int32_t>::min()) return std::numeric_limits<int32_t>::min();
    return static_cast<int32_t>(value);
}

// Quotient and remainder for divisors that come from data files and may be 0. Then the result is 0.
inline int32_t divide(int32_t value, int32_t by) {
    if (by == 0) return 0;
    if (by == -1) return static_cast<int32_t>(0u - static_cast<uint32_t>(value));  // "/" would overflow for the minimum
    return value / by;
}
inline int32_t remainder(int32_t value, int32_t by) { return by == 0 || by == -1 ? 0 : value % by; }

// Returns the number with which a text begins: decimal, or hexadecimal after "0x" or "#". If the text doesn't begin
// with a number, the result is `otherwise`.
double toNumber(std::string_view text, double otherwise = 0);
// The boolean value of a text: false for "", "0" and "false", true for everything else.
bool toFlag(std::string_view text);

// The shortest text from which toNumber() reads the same number again. Whole numbers have no decimal point.
std::string numberText(double value);

// Convert the ids of roles, items and guilds to text and back. The text is the number in base 36.
std::string idText(int64_t id);
int64_t idFromText(std::string_view text);
