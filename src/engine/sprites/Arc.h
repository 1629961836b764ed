#pragma once
#include "engine/core/Node3D.h"

// An ellipse with a sector in another colour. It shows, for example, how much of a skill's cooldown has passed.
class Arc : public Node3D {
public:
    // `arcWidth` and `arcHeight` are the radii. `color0` is the colour of the sector, `color1` that of the rest of the
    // ellipse, and `color2` that of the corners around it, all as 0xAARRGGBB.
    Arc(double arcWidth, double arcHeight, uint32_t color0, uint32_t color1, uint32_t color2);

    double arcWidth, arcHeight;
    uint32_t color0, color1, color2;
    double arcRotation = 0;  // direction of the sector's middle in degrees; 0 is the x axis, 90 the y axis
    double arcRange = 30;    // degrees from the sector's middle to each of its edges
};

// An arc for Node3D::mask(). The masked node is seen where the colour of the arc isn't transparent. The arc itself
// isn't drawn.
class MaskArc : public Arc {
public:
    MaskArc(double arcWidth, double arcHeight, uint32_t color0, uint32_t color1, uint32_t color2);
};
