#pragma once
#include "velm/Box.h"

// The main screen of a session: the world, and around it what the player always sees. It starts the session while the
// loading screen is shown.
class MainSprite : public Box {
public:
    void start() override;

    // Goes on with the start, a little in each frame; false when nothing is left to do. Nothing else may run in such a
    // frame: messages and timers would find half a session, and what they tell would be lost on the other half.
    bool startOn();

private:
    bool initOther();
    bool makeNext();
    void makeWorld();
    void startFailed();

    bool isStarting_ = false, hasWorld_ = false, hasParts_ = false;
    size_t made_ = 0;   // of the controllers
    size_t parts_ = 0;  // of the main screen that are there
};
