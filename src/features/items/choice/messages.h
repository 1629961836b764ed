#pragma once
#include "gamedata/OwnSlot.h"

struct ChosenReward {
    OwnSlot seq;
    int32_t index = 0, count = 0;
};
