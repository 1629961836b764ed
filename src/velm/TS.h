#pragma once
#include <string>
#include <string_view>

struct TS {
    // Converts simplified Chinese characters to traditional ones.
    static std::string st(std::string_view text);
};
