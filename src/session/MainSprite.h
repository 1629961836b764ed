#pragma once
#include "velm/Box.h"

// The main screen of a session: the world, and around it what the player always sees. It starts the session step by
// step while the loading screen is shown.
class MainSprite : public Box {
public:
    void start() override;

private:
    void initOther();
    void startFailed();
};
