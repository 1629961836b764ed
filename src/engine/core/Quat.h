#pragma once
#include "engine/core/FullScreen.h"
#include "engine/core/Matrix3D.h"

class PassTarget;

// Shows a picture that was drawn before, as it is or in other colours.
class Quat : public FullScreen {
public:
    Quat();
    void draw(PassTarget& picture, const Matrix3D* colors);

    // Colours as the matrix changes them: brightness from -255 to 255, contrast around 127, the hue turned by degrees,
    // and a saturation, of which 0 is grey.
    static Matrix3D getColorMatrixFilter(double brightness = 0, double contrast = 127, double hue = 0,
                                         double saturation = 1);
};
