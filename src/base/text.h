#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8 everywhere. A broken byte reads as U+FFFD and never stops a walk.

// The character at `at`, which moves behind it.
char32_t nextCharacter(std::string_view text, size_t& at);
void appendCharacter(std::string& text, char32_t character);
std::u32string characters(std::string_view text);

// The text of a file: its byte-order mark is gone, and UTF-16 is turned into UTF-8.
std::string decodeText(std::string_view bytes);

// Length as the game's servers count it: in UTF-16 units, so that rare characters count as two.
size_t unitLength(std::string_view text);

std::vector<std::string_view> split(std::string_view text, char at);
std::string_view trim(std::string_view text);
std::string replaceAll(std::string text, std::string_view from, std::string_view to);
// Puts the values in the places of "{0}", "{1}" and so on.
std::string fillIn(std::string_view text, std::initializer_list<std::string> values);
std::string toLower(std::string_view text);  // ASCII letters only
std::string base64(std::string_view bytes);
