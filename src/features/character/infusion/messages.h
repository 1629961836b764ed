#pragma once
#include "gamedata/DragVO.h"

// What was worked into stones, by their slots: those that the message doesn't name keep what they have. A stone that
// has just been made is shown to the player.
struct Infused {  // 800110
    struct Slot {
        int32_t seq = 0;
        std::vector<Washed> entries;
    };
    std::vector<Slot> slots;
    int32_t cid = 0, isShown = 0;
};

struct EntryTransfer {  // 100257: one entry takes the place of another; each charm makes it likelier
    int32_t seq = 0, entry = 0, targetSeq = 0, targetEntry = 0, charms = 0;
};
