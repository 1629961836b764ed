#pragma once
#include "velm/Clip.h"

// Turns while the player waits for something.
class WaitingCircle : public Clip {
public:
    WaitingCircle();
    void addedToStage() override;
};
