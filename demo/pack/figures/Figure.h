#pragma once
#include "art/Flare.h"

// Frames of a figure that wears several things, enlarged and in the light of the world.
class Figure {
public:
    struct Look {
        std::vector<std::string> layers;  // animations, from the lowest
        double scale = 2.125;
        float shadow = 15;  // half its width before enlarging; 0: none, as for what is worn on another figure
    };
    explicit Figure(const Look& look);

    // The foot point is in the middle. Asking again gives the same picture.
    const Picture& frame(const std::string& action, int index, int direction);
    bool has(const std::string& action) const { return animations_.front().has(action); }
    bool turns() const;

private:
    Picture draw(const std::string& action, int index, int direction) const;

    Look look_;
    std::vector<Flare::Animation> animations_;
    std::map<std::string, Picture> frames_;
};
