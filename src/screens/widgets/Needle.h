#pragma once
#include "velm/Box.h"

// Turns about the middle of a wheel.
class Needle : public Box {
public:
    Needle();
    void point(double angle) { rotationZ(angle - 180); }  // in degrees, clockwise; 0 is up
};
