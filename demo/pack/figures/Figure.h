#pragma once
#include "art/Flare.h"
#include "figures/Clip.h"

// Frames of a figure that wears several things, enlarged and in the light of the world.
class Figure {
public:
    struct Look {
        std::vector<std::string> layers;  // animations, from the lowest
        double scale = 2.125;
        float shadow = 15;  // half its width before enlarging; 0: none, as for what is worn on another figure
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
