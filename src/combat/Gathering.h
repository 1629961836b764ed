#pragma once
#include "base/Hook.h"
#include "net/BaseControl.h"

// Keeps from which plant, ore or corpse the player's role gathers at present. Any other action of the role ends the
// gathering.
struct Gathering : BaseControl {
    int64_t id = 0;  // the thing in the scene, 0 for none
    bool isOn() const { return id != 0; }
    void stop();  // breaks off, and tells the server
};

// True for some seconds after a kill, in which the player may tap the button that digs up the corpse. The automatic
// fight waits for that.
inline Hook<bool()> mayDig{"mayDig"};
