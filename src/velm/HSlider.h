#pragma once
#include "velm/Slider.h"

// A slider that lies on its side.
class HSlider : public Slider {
public:
    HSlider() : Slider("horizontal") {}
};
