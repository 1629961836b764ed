#pragma once
#include <string>
#include <string_view>

struct TS {
    // Each simplified character by its traditional one, once.
    static std::string st(std::string_view text);
};
