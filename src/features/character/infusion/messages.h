#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/OwnSlot.h"

#include <vector>

// The entries of infused stones, by the slots in which the stones lie. Slots that the message doesn't contain keep
// their entries. If `isShown` isn't 0, the last slot has a new stone of the kind `cid`, which is shown to the player.
struct Infused {
    struct Slot {
        int32_t seq = 0;
        std::vector<Washed> entries;
    };
    std::vector<Slot> slots;
    int32_t cid = 0, isShown = 0;
};

// Moves an entry of the stone `seq` to the stone `targetSeq`, where it replaces the entry `targetEntry`. The first
// stone is used up. Each charm increases the chance of success.
struct EntryTransfer {
    OwnSlot seq;
    int32_t entry = 0;
    OwnSlot targetSeq;
    int32_t targetEntry = 0, charms = 0;
};
