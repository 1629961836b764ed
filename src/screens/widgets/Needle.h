#pragma once
#include "velm/Box.h"

// The needle of a wheel of fortune. Its position is the middle of the wheel.
class Needle : public Box {
public:
    Needle();
    void point(double angle) { rotationZ(angle - 180); }  // in degrees, clockwise; 0 is up
};
