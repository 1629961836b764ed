#include "base/text.h"

#include <algorithm>

namespace {

constexpr char32_t invalidCharacter = 0xFFFD;

// How many bytes follow the first byte of a UTF-8 character. 0 for a byte with which no character begins.
size_t followingBytes(char32_t first) {
    if (first >= 0xC2 && first < 0xE0) return 1;
    if (first >= 0xE0 && first < 0xF0) return 2;
    if (first >= 0xF0 && first < 0xF5) return 3;
    return 0;
}

bool isHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }

}  // namespace

char32_t nextCharacter(std::string_view text, size_t& at) {
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    char32_t first = byte(at);
    ++at;
    if (first < 0x80) return first;
    size_t following = followingBytes(first);
    if (!following) return invalidCharacter;
    char32_t character = first & (0x3Fu >> following);  // the first byte also contains the length in its upper bits
    for (size_t i = 0; i < following; ++i) {
        bool isFollowing = (byte(at + i) & 0xC0) == 0x80;
        if (!isFollowing) return invalidCharacter;
        character = character << 6 | (byte(at + i) & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};  // smaller characters have a shorter form
    bool isSurrogate = character >= 0xD800 && character < 0xE000;
    if (character < smallest[following] || character > 0x10FFFF || isSurrogate) return invalidCharacter;
    at += following;
    return character;
}

// UTF-8 needs one to four bytes for a character. All but the first contain six bits of it.
void appendCharacter(std::string& text, char32_t c) {
    auto put = [&](char32_t byte) { text += static_cast<char>(byte); };
    if (c < 0x80) return put(c);
    if (c < 0x800) put(0xC0 | c >> 6);
    else if (c < 0x10000) {
        put(0xE0 | c >> 12);
        put(0x80 | (c >> 6 & 0x3F));
    } else {
        put(0xF0 | c >> 18);
        put(0x80 | (c >> 12 & 0x3F));
        put(0x80 | (c >> 6 & 0x3F));
    }
    put(0x80 | (c & 0x3F));
}

std::u32string characters(std::string_view text) {
    std::u32string all;
    for (size_t at = 0; at < text.size();) all += nextCharacter(text, at);
    return all;
}

std::string decodeText(std::string_view bytes) {
    if (bytes.starts_with("\xEF\xBB\xBF")) return std::string(bytes.substr(3));
    bool isLittleEndian = bytes.starts_with("\xFF\xFE");
    bool isBigEndian = bytes.starts_with("\xFE\xFF");
    if (!isLittleEndian && !isBigEndian) return std::string(bytes);

    auto unit = [&](size_t at) {
        auto byte = [&](size_t i) { return char32_t{static_cast<unsigned char>(bytes[i])}; };
        return isLittleEndian ? byte(at) | byte(at + 1) << 8 : byte(at) << 8 | byte(at + 1);
    };
    std::string text;
    for (size_t at = 2; at + 1 < bytes.size(); at += 2) {
        char32_t character = unit(at);
        if (isHighSurrogate(character) && at + 3 < bytes.size()) {
            at += 2;
            character = 0x10000 + ((character - 0xD800) << 10 | (unit(at) & 0x3FF));
        }
        appendCharacter(text, character);
    }
    return text;
}

size_t unitLength(std::string_view text) {
    size_t units = 0;
    for (size_t at = 0; at < text.size();) units += nextCharacter(text, at) > 0xFFFF ? 2 : 1;
    return units;
}

std::vector<std::string_view> split(std::string_view text, char at) {
    std::vector<std::string_view> parts;
    for (size_t from = 0; from <= text.size();) {
        size_t to = std::min(text.find(at, from), text.size());
        parts.push_back(text.substr(from, to - from));
        from = to + 1;
    }
    return parts;
}

std::string_view trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    size_t from = text.find_first_not_of(blanks);
    return from == text.npos ? std::string_view() : text.substr(from, text.find_last_not_of(blanks) - from + 1);
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
    if (from.empty()) return text;
    for (size_t at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

std::string fillIn(std::string_view text, std::initializer_list<std::string> values) {
    std::string filled;
    for (size_t at = 0; at < text.size();) {
        bool isPlaceholder = text[at] == '{' && at + 2 < text.size() && text[at + 2] == '}';
        int index = isPlaceholder ? text[at + 1] - '0' : -1;
        bool hasValue = index >= 0 && index < static_cast<int>(values.size());
        if (hasValue) {
            filled += values.begin()[index];
            at += 3;
        } else {
            filled += text[at];
            ++at;
        }
    }
    return filled;
}

std::string toLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
    return lower;
}

std::string base64(std::string_view bytes) {
    constexpr const char* signs = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t at = 0; at < bytes.size(); at += 3) {
        auto byte = [&](size_t i) { return at + i < bytes.size() ? static_cast<unsigned char>(bytes[at + i]) : 0u; };
        unsigned three = byte(0) << 16 | byte(1) << 8 | byte(2);
        for (int shift = 18; shift >= 0; shift -= 6) text += signs[three >> shift & 63];
    }
    for (size_t i = 0, missing = (3 - bytes.size() % 3) % 3; i < missing; ++i) text[text.size() - 1 - i] = '=';
    return text;
}
