#pragma once
#include "base/Hook.h"
#include "net/BaseControl.h"

// From which thing the player gathers: herbs, ore, or a corpse. Whatever else he does ends it.
struct Gathering : BaseControl {
    int64_t id = 0;
    bool isOn() const { return id != 0; }
    void stop();  // before it is done
};

// What he has just felled may be dug up: he has a moment to tap on that, before he is led on.
inline Hook<bool()> mayDig{"mayDig"};
