#include "base/number.h"

#include <charconv>

double toNumber(std::string_view text, double otherwise) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    bool minus = text.starts_with('-');
    std::string_view digits = minus || text.starts_with('+') ? text.substr(1) : text;
    int skip = digits.starts_with("0x") || digits.starts_with("0X") ? 2 : digits.starts_with('#') ? 1 : 0;
    if (skip) {
        uint64_t whole = 0;
        digits.remove_prefix(static_cast<size_t>(skip));
        if (std::from_chars(digits.data(), digits.data() + digits.size(), whole, 16).ec != std::errc())
            return otherwise;
        return minus ? -static_cast<double>(whole) : static_cast<double>(whole);
    }
    // Otherwise "info" were infinite.
    if (digits.substr(0, 1).find_first_of("0123456789.") != 0) return otherwise;
    double value = 0;
    if (std::from_chars(digits.data(), digits.data() + digits.size(), value).ec != std::errc()) return otherwise;
    return minus ? -value : value;
}

bool toFlag(std::string_view text) { return !text.empty() && text != "0" && text != "false"; }

std::string numberText(double value) {
    char text[32];
    double size = std::abs(value);
    bool isWhole = value == std::trunc(value) && size < 1e18, isPlain = size >= 1e-6 && size < 1e21;
    auto end = isWhole   ? std::to_chars(text, text + sizeof text, static_cast<int64_t>(value)).ptr
               : isPlain ? std::to_chars(text, text + sizeof text, value, std::chars_format::fixed).ptr
                         : std::to_chars(text, text + sizeof text, value).ptr;
    return {text, end};
}

std::string idText(int64_t id) {
    char text[72];
    return {text, std::to_chars(text, text + sizeof text, id, 36).ptr};
}

int64_t idFromText(std::string_view text) {
    int64_t id = 0;
    std::from_chars(text.data(), text.data() + text.size(), id, 36);
    return id;
}
