#pragma once
#include "figures/Clip.h"

// Wings on the back of a figure, drawn: Flare has none. They are as large as a man, and seen from all sides.
struct Wings {
    struct Beat {
        float lift;      // of the tips, from -1 to 1
        float drop = 0;  // how far the shoulders have sunk, from 0 to 1
        float lean = 0;  // how far they are ahead of the feet, in pixels of Flare
    };
    // By the direction of the client: 1 up to 5 down, over the right side. `scale` is that of the figure.
    Sprite draw(int direction, Beat beat, double scale) const;

    Colour root, tip, rim;
    bool isSkin = false;             // between fingers, like a bat's, and not of feathers
    float size = 1, shoulders = 37;  // where they grow, in pixels of Flare over the feet
};
