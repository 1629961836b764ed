#pragma once
#include "gamedata/OwnSlot.h"

struct ChosenReward {  // 103203
    OwnSlot seq;
    int32_t index = 0, count = 0;
};
