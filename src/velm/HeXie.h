#pragma once
#include <string>
#include <string_view>
#include <vector>

// Replaces words in the texts of labels and buttons, where the operator of a region demands other words, and converts
// them to traditional Chinese characters. An input field keeps its original text, and only draws the changed one while
// nobody types in it.
struct HeXie {
    // Sets the replacements: a list of regular expressions, each followed by its replacement. They ignore the case.
    // Invalid expressions are left out.
    static void hexieArr(const std::vector<std::string_view>& pairs);
    static std::vector<std::string> hexieArr();
    // Whether simplified characters are converted to traditional ones.
    static bool ts();
    static void ts(bool on);

    static bool active();                             // whether hexie() would change any text
    static std::string hexie(std::string_view text);  // returns the changed text
    static void clear();
};
