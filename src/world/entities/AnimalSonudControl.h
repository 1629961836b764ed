#pragma once
#include <cstdint>

// Plays the sounds of monsters and NPCs and the spoken words of panels, as listed in the table "shengyin".
struct AnimalSonudControl {
    // The action of a monster or NPC for which a sound is played.
    enum Kind { Talk, LoadBody, Move, Attack, HURT, DIED };
    // `cid` is the id of its row in the table "robot". Does nothing while the same sound is still playing, so that a
    // group of equal monsters isn't louder than a single one.
    static void play(int32_t cid, Kind kind = Talk);
};
