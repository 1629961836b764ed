#pragma once
#include "engine/core/Drawable3D.h"
#include "engine/core/MaterialBase.h"
#include "engine/core/Matrix3D.h"
#include "engine/core/ProgramSet.h"

class PassTarget;

// Covers the screen with a picture that was drawn before.
class Quat : public MaterialBase {
public:
    Quat();
    // With or without a change of its colours.
    void draw(PassTarget& picture, const Matrix3D* colors);

    // Colours as the matrix changes them: brightness from -255 to 255, contrast around 127, the hue turned by degrees,
    // and a saturation, of which 0 is grey.
    static Matrix3D getColorMatrixFilter(double brightness = 0, double contrast = 127, double hue = 0,
                                         double saturation = 1);

private:
    const std::shared_ptr<Drawable3D> plane_;
    ProgramSet plain_, colored_;
};
