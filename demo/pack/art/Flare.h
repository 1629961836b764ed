#pragma once
#include "art/Picture.h"

// The free art that the demo world is made from, as the package flare-game installs it. Of its folders, the campaign's
// go before the core's.
struct Flare {
    static inline const std::string root = "/usr/share/games/flare/mods";

    static std::string find(const std::string& path);
    // Each picture is read once.
    static const Picture& picture(const std::string& path);
    // The same for what is large and used in parts: it stays small, as it is stored.
    static const Pixels& sheet(const std::string& path);
    // Number n of the 32 x 32 icons: up to 63 white signs on stone, then things; from 256 on the campaign's, and from
    // 512 on what is brewed from.
    static Picture icon(int n);

    // "key=value" lines of a settings file, under the heading that they stand below. What it includes stands in it.
    struct Line {
        std::string section, key, value;
        std::vector<int> numbers() const;
    };
    static std::vector<Line> read(const std::string& path);

    // A figure or an effect in motion. Directions are 0 (left) and on with the sun to 7 (left and down).
    struct Animation {
        explicit Animation(const std::string& path);
        // Lays a frame on a picture, with the foot point in its middle, and without the shadow that Flare gives it.
        // What has one direction shows it for all.
        void lay(Picture& on, const std::string& action, int index, int direction) const;
        int reach() const;  // of all frames from the foot point
        bool has(const std::string& action) const { return actions.contains(action); }

        struct Frame {
            Box part;
            int footX = 0, footY = 0;
        };
        using Action = std::map<std::pair<int, int>, Frame>;  // by index and direction
        std::map<std::string, Action> actions;
        const Pixels* image = nullptr;
    };
};
