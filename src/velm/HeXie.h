#pragma once
#include <string>
#include <string_view>
#include <vector>

// Changes all texts of labels and buttons as the operator of a region asks for. An input field keeps what it was given,
// and shows it so while nobody types there.
struct HeXie {
    // Patterns, each followed by what takes its place. Case doesn't count. A pattern that can't be read is left out.
    static void hexieArr(const std::vector<std::string_view>& pairs);
    static std::vector<std::string> hexieArr();
    // Traditional characters for simplified ones.
    static bool ts();
    static void ts(bool on);

    static bool active();
    static std::string hexie(std::string_view text);
    static void clear();
};
