#pragma once
#include "art/Flare.h"
#include "figures/Clip.h"

// Enlarging leaves slopes where edges were. They grow narrow again when each pixel takes the colour that lies a little
// further from the edge.
Picture enlarged(const Picture& picture, double scale);

// Frames of a figure that wears several things, enlarged and in the light of the world.
class Figure {
public:
    struct Look {
        std::vector<std::string> layers;  // animations, from the lowest
        double scale = 2.125;
        float shadow = 15;  // half its width before enlarging; 0: none, as for what is worn on another figure
        // All before enlarging: how far it stands over the ground and to the right, and between which heights over its
        // feet it is seen.
        int lift = 0, aside = 0, from = -1000, to = 1000;
        Colour tint = {};  // mixed with its own colours; its alpha says how much of it
    };
    explicit Figure(const Look& look);

    // Asking again gives the same one.
    const Sprite& frame(const std::string& action, int index, int direction);
    bool has(const std::string& action) const { return animations_.front().has(action); }
    bool turns() const;

private:
    Sprite draw(const std::string& action, int index, int direction) const;

    Look look_;
    std::vector<Flare::Animation> animations_;
    std::map<std::string, Sprite> frames_;
};
