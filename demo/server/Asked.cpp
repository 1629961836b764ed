/*
 * Decides whether a text sent by a client can be a name, with the checks of the whole text first
 * and the check of each character last.
 */
#include "Asked.h"

#include "base/lists.h"
#include "base/text.h"

namespace demo {

namespace asked {

// Characters that can't be seen: control characters, spaces, joiners, marks for the direction of text, and fillers.
constexpr std::pair<char32_t, char32_t> unseen[] = {
    {0, 0x1f},        {0x7f, 0xa0},     {0xad, 0xad},     {0x34f, 0x34f},   {0x61c, 0x61c},
    {0x115f, 0x1160}, {0x1680, 0x1680}, {0x17b4, 0x17b5}, {0x180b, 0x180f}, {0x2000, 0x200f},
    {0x2028, 0x202f}, {0x205f, 0x206f}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
    {0xfe00, 0xfe0f}, {0xfeff, 0xfeff}, {0xffa0, 0xffa0}, {0xfff0, 0xfffb}, {0xe0000, 0xe0fff}};

bool isAllowedInNames(char32_t c) {
    bool isMarkup = c == '<' || c == '>' || c == '&' || c == '\\';
    // Both ends belong to a range, so a single character such as 0xad is listed twice.
    bool isUnseen = any(unseen, [c](const auto& range) { return range.first <= c && c <= range.second; });
    return !isMarkup && !isUnseen;
}

}  // namespace asked

bool isName(const std::string& name) {
    // Counted in bytes: ten Chinese characters of three bytes each fit, eleven make 33 and are
    // refused.
    constexpr size_t longest = 32;
    constexpr const char* system = "系统";
    if (name.empty() || name.size() > longest) return false;
    // The plain space 0x20 isn't in `unseen`, so it may stand between words, and only the ends are
    // checked here.
    if (name.starts_with(' ') || name.ends_with(' ')) return false;
    // Comes before the split below, so that `characters` only gets valid UTF-8.
    if (name == system || !isText(name)) return false;
    return std::ranges::all_of(characters(name), asked::isAllowedInNames);
}

}  // namespace demo
