#pragma once
#include "art/Flare.h"
#include "figures/Clip.h"

// Enlarges a picture and keeps its edges sharp.
Picture enlarged(const Picture& picture, double scale);

// Draws the frames of a character, monster or NPC. It can consist of several layers, such as a body, clothes and a
// weapon. The frames are enlarged, and lit like the scenes.
class Figure {
public:
    // Sizes are in pixels before the enlargement.
    struct Look {
        std::vector<std::string> layers;  // names of animations, from the lowest to the uppermost
        double scale = 2.125;
        float shadow = 15;  // half the width of the shadow; 0: none, as for clothes that are drawn over a body
        int lift = 0;       // height of the feet above the ground
        int aside = 0;      // moves the figure to the right
        int from = -1000, to = 1000;  // only the part between these heights above the feet is drawn
        Colour tint = {};             // mixed with the colours of the figure; its alpha is the share of the tint
    };
    explicit Figure(const Look& look);

    // Returns a frame of an action. Each frame is drawn only once; the reference stays valid as long as the figure.
    const Sprite& frame(const std::string& action, int index, int direction);
    bool has(const std::string& action) const { return animations_.front().has(action); }
    // Whether it has different frames for different directions.
    bool turns() const;

private:
    Picture drawLayers(const std::string& action, int index, int direction) const;
    Sprite draw(const std::string& action, int index, int direction) const;

    Look look_;
    std::vector<Flare::Animation> animations_;
    std::map<std::string, Sprite> frames_;
};
