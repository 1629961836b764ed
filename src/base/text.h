#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// All texts in the game are UTF-8. In these functions an invalid byte counts as the character U+FFFD.

// Returns the character that begins at the index `at`, and moves `at` behind it.
char32_t nextCharacter(std::string_view text, size_t& at);
void appendCharacter(std::string& text, char32_t character);
std::u32string characters(std::string_view text);

// Converts the content of a text file to UTF-8 without a byte-order mark. The file may be UTF-8 or UTF-16.
std::string decodeText(std::string_view bytes);

// The length of a text as the game's servers count it: in UTF-16 units. Characters above U+FFFF, such as emoji, count
// as two.
size_t unitLength(std::string_view text);

std::vector<std::string_view> split(std::string_view text, char at);
std::string_view trim(std::string_view text);
std::string replaceAll(std::string text, std::string_view from, std::string_view to);
// Replaces "{0}" by the first value, "{1}" by the second one and so on. Placeholders without a value stay.
std::string fillIn(std::string_view text, std::initializer_list<std::string> values);
std::string toLower(std::string_view text);  // ASCII letters only
std::string base64(std::string_view bytes);
