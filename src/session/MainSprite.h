#pragma once
#include "velm/Box.h"

// The main screen of a session: the scene, and the buttons and panels around it. It also makes all objects of the
// session, while the loading screen is shown.
class MainSprite : public Box {
public:
    void start() override;

    // Continues the start for a part of a frame. Returns false when there is nothing to do. While it returns true
    // nothing else may run in the frame: messages and timers would be missed by the objects that aren't made yet.
    bool startOn();

private:
    bool initOther();
    bool makeNext();
    void makeNextPart();
    void makeWorld();
    void startFailed();

    bool isStarting_ = false, hasWorld_ = false, hasParts_ = false;
    size_t made_ = 0;   // how many controllers are made
    size_t parts_ = 0;  // how many parts of the main screen are made
};
