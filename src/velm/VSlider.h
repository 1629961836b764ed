#pragma once
#include "velm/Slider.h"

// A vertical slider.
class VSlider : public Slider {
public:
    VSlider() : Slider("vertical") {}
};
