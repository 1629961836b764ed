#pragma once
#include "engine/core/GameObject3D.h"

// A red edge of the screen that pulses as long as it is visible: the player is about to die.
class LowHPEffect : public GameObject3D {
public:
    LowHPEffect();
};
