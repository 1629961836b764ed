#pragma once
#include "engine/core/GameObject3D.h"

// Lets the edge of the screen pulse in red. It is made visible while the player's life is low.
class LowHPEffect : public GameObject3D {
public:
    LowHPEffect();
};
