#pragma once
#include "velm/Slider.h"

// A slider that stands.
class VSlider : public Slider {
public:
    VSlider() : Slider("vertical") {}
};
