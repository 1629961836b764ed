#pragma once
#include "gamedata/OwnSlot.h"

// The reward that the player takes out of a box.
struct ChosenReward {
    OwnSlot seq;                   // the box
    int32_t index = 0, count = 0;  // the index in the list of rewards, and how many boxes he opens
};
