#pragma once
#include "art/Picture.h"

// The directions in which the figures of the art look, as its files number them.
struct Facing {
    enum { Left, UpLeft, Up, UpRight, Right, DownRight, Down, DownLeft };
};

// Reads the free art that the demo world is made from: the files of the package flare-game. It has several folders of
// the same structure. A file in the folder of the campaign replaces the file of the same name in the folder of the
// core.
struct Flare {
    static inline const std::string root = "/usr/share/games/flare/mods";

    // The full path of a file of the package. Throws when no folder has the file.
    static std::string find(const std::string& path);
    // The decoded picture. Each file is read only once.
    static const Picture& picture(const std::string& path);
    // Like picture(), but for large sheets of which only parts are used: the pixels stay as bytes, which need a quarter
    // of the memory.
    static const Pixels& sheet(const std::string& path);
    // An icon of 32 x 32 pixels by its number: 0 to 63 are white signs on stone, 64 to 255 items, from 256 on items of
    // the campaign, from 512 on ingredients of potions.
    static Picture icon(int number);

    // A line "key=value" of a settings file, with the name of the [section] that it belongs to.
    struct Line {
        std::string section, key, value;
        std::vector<int> numbers() const;  // of a value such as "32,64,7"
    };
    // All lines of a settings file, and the lines of the files that it includes.
    static std::vector<Line> read(const std::string& path);

    // An animated figure or effect. Each of its actions, such as "run", has frames for up to 8 directions, see Facing.
    struct Animation {
        explicit Animation(const std::string& path);
        // Draws a frame with the feet of the figure in the middle of `picture`, and without the black shadow that the
        // frame contains. An animation with a single direction is drawn the same way for all directions.
        void drawOn(Picture& picture, const std::string& action, int index, int direction) const;
        // The largest distance in pixels between the feet and an edge of any frame.
        int reach() const;
        bool has(const std::string& action) const { return actions.contains(action); }

        struct Frame {
            Box part;                  // of the image
            int footX = 0, footY = 0;  // the place of the feet in this part
        };
        using Action = std::map<std::pair<int, int>, Frame>;  // the key is the frame's index and its direction
        std::map<std::string, Action> actions;
        const Pixels* image = nullptr;
    };
};
