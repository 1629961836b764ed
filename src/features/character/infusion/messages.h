#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/OwnSlot.h"

#include <vector>

// What was worked into stones, by their slots: those that the message doesn't name keep what they have. A stone that
// has just been made is shown to the player.
struct Infused {
    struct Slot {
        int32_t seq = 0;
        std::vector<Washed> entries;
    };
    std::vector<Slot> slots;
    int32_t cid = 0, isShown = 0;
};

struct EntryTransfer {  // one entry takes the place of another; each charm makes it likelier
    OwnSlot seq;
    int32_t entry = 0;
    OwnSlot targetSeq;
    int32_t targetEntry = 0, charms = 0;
};
