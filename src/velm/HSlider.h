#pragma once
#include "velm/Slider.h"

// A horizontal slider.
class HSlider : public Slider {
public:
    HSlider() : Slider("horizontal") {}
};
