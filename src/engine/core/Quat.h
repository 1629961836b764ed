#pragma once
#include "engine/core/FullScreen.h"
#include "engine/core/Matrix3D.h"

class PassTarget;

// Draws a render target over the whole screen. `colors` changes its colours; null leaves them as they are.
class Quat : public FullScreen {
public:
    Quat();
    void draw(PassTarget& picture, const Matrix3D* colors);

    // Makes a matrix that changes colours. `brightness` goes from -255 to 255. `contrast` leaves the colours unchanged
    // at 127. `hue` is an angle in degrees, by which the colours are rotated. `saturation` is 0 for grey, and 1 leaves
    // the colours unchanged.
    static Matrix3D getColorMatrixFilter(double brightness = 0, double contrast = 127, double hue = 0,
                                         double saturation = 1);
};
