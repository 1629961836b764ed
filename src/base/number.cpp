#include "base/number.h"

#include <charconv>
#include <optional>

namespace {

// The length of the prefix "0x" or "#" in front of a hexadecimal number; 0 without one.
size_t hexPrefix(std::string_view digits) {
    if (digits.starts_with("0x") || digits.starts_with("0X")) return 2;
    return digits.starts_with('#') ? 1 : 0;
}

std::optional<double> hexadecimal(std::string_view digits) {
    uint64_t value = 0;
    if (std::from_chars(digits.data(), digits.data() + digits.size(), value, 16).ec != std::errc()) return {};
    return static_cast<double>(value);
}

std::optional<double> decimal(std::string_view digits) {
    // The first character is checked, because from_chars also accepts words: it would read "info" as infinity.
    bool isNumber = digits.substr(0, 1).find_first_of("0123456789.") == 0;
    double value = 0;
    if (!isNumber || std::from_chars(digits.data(), digits.data() + digits.size(), value).ec != std::errc()) return {};
    return value;
}

}  // namespace

double toNumber(std::string_view text, double otherwise) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    bool isNegative = text.starts_with('-');
    if (isNegative || text.starts_with('+')) text.remove_prefix(1);
    size_t prefix = hexPrefix(text);
    std::optional<double> value = prefix ? hexadecimal(text.substr(prefix)) : decimal(text);
    if (!value) return otherwise;
    return isNegative ? -*value : *value;
}

bool toFlag(std::string_view text) { return !text.empty() && text != "0" && text != "false"; }

std::string numberText(double value) {
    char text[32];
    char* limit = text + sizeof text;
    double size = std::abs(value);
    bool isWhole = value == std::trunc(value) && size < 1e18;
    bool hasExponent = size < 1e-6 || size >= 1e21;
    if (isWhole) return {text, std::to_chars(text, limit, static_cast<int64_t>(value)).ptr};
    if (hasExponent) return {text, std::to_chars(text, limit, value).ptr};
    return {text, std::to_chars(text, limit, value, std::chars_format::fixed).ptr};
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
