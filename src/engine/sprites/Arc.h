#pragma once
#include "engine/core/Node3D.h"

// An ellipse of which a sector has a colour of its own: how much of a skill's pause has passed.
class Arc : public Node3D {
public:
    // Half of its sizes, and the colours (0xAARRGGBB) of the sector, of the rest, and of all around the ellipse.
    Arc(double arcWidth, double arcHeight, uint32_t color0, uint32_t color1, uint32_t color2);

    double arcWidth, arcHeight;
    uint32_t color0, color1, color2;
    double arcRotation = 0;  // of the middle of the sector, in degrees from x to y
    double arcRange = 30;    // from there to either side
};

// The same as a mask: it lets through where its colour can be seen, and isn't drawn itself.
class MaskArc : public Arc {
public:
    MaskArc(double arcWidth, double arcHeight, uint32_t color0, uint32_t color1, uint32_t color2);
};
