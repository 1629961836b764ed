#pragma once
#include "base/Hook.h"
#include "net/BaseControl.h"

// The plant, ore or corpse that the player's role gathers from now. Any other action of the role ends the gathering.
struct Gathering : BaseControl {
    int64_t id = 0;  // the thing in the scene, 0 for none
    bool isOn() const { return id != 0; }
    void stop();  // breaks off, and tells the server
};

// True for a moment after a kill, while the player may tap the button that digs up the corpse. Until then the automatic
// fight doesn't lead him on.
inline Hook<bool()> mayDig{"mayDig"};
