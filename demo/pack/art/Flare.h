#pragma once
#include "art/Picture.h"

// The free art that the demo world is made from, as the package flare-game installs it. Of its folders, the campaign's
// go before the core's.
struct Flare {
    static inline const std::string root = "/usr/share/games/flare/mods";

    static std::string find(const std::string& path);
    // Each picture is read once.
    static const Picture& picture(const std::string& path);
    // Number n of the 32 x 32 icons, eight a row.
    static Picture icon(int n);

    // "key=value" lines of a settings file, under the heading that they stand below. What it includes stands in it.
    struct Line {
        std::string section, key, value;
        std::vector<int> numbers() const;
    };
    static std::vector<Line> read(const std::string& path);
};
