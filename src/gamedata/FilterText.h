#pragma once
#include <string>
#include <string_view>

// Keeps players from showing each other banned words, accounts and phone numbers.
struct FilterText {
    // Takes the words of "config/chat.conf" in place of those that there were. False when it is damaged; what stood
    // before the damage is used all the same.
    static bool init(const std::string& bytes);
    // A word, or a pattern that stands for many.
    static void addWord(std::string_view pattern);

    // Whether there is something banned in a text. Blanks between letters hide nothing.
    static bool validate(std::string_view text);
    // Without blanks, and with a star for each character of what is banned.
    static std::string getFilterStr(std::string_view text);
    // For scripts: how many points the rules of that file give a text.
    static double getPoint(std::string_view text);
};
