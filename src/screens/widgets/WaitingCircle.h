#pragma once
#include "velm/Clip.h"

// An animated circle that shows the player that the game is waiting for the server.
class WaitingCircle : public Clip {
public:
    WaitingCircle();
    void addedToStage() override;
};
