#pragma once
#include <string>
#include <string_view>

// Finds banned words, account names and phone numbers in the texts that players write.
struct FilterText {
    // Replaces the banned words by those of the file "config/chat.conf". Returns false when the file is damaged. The
    // words in front of the damage are used nevertheless.
    static bool init(const std::string& bytes);
    // Bans a word, or all texts that match a regular expression.
    static void addWord(std::string_view pattern);

    // Whether the text contains something banned. Blanks in the text are ignored.
    static bool validate(std::string_view text);
    // Removes all blanks, and replaces each banned character by a star.
    static std::string getFilterStr(std::string_view text);
    // The sum of the points that the rules in the file give to a text. For scripts.
    static double getPoint(std::string_view text);
};
