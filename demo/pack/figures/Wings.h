#pragma once
#include "figures/Clip.h"

// Draws the wings on the back of a figure, from all sides. The free art has no wings. Sizes are in pixels of the art
// before it is enlarged.
struct Wings {
    // The movement of the wings in a frame.
    struct Beat {
        float lift;      // how high the tips are, from -1 to 1
        float drop = 0;  // how far the figure has fallen to the ground, from 0 to 1
        float lean = 0;  // how far the shoulders are in front of the feet
    };
    // `direction` is where the figure looks, as the client counts: 1 is up, 3 is right, 5 is down. `scale` is the same
    // as for the figure.
    Sprite draw(int direction, Beat beat, double scale) const;

    Colour root, tip, rim;
    bool isSkin = false;  // wings of skin, like those of a bat, instead of feathers
    float size = 1;
    float shoulders = 37;  // their height above the feet
};
