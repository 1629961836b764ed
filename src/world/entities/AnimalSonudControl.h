#pragma once
#include <cstdint>

// What monsters, NPCs and panels sound like, as the table "shengyin" says.
struct AnimalSonudControl {
    enum Kind { Talk, LoadBody, Move, Attack, HURT, DIED };
    // One sound never plays over itself, however many of a kind there are.
    static void play(int32_t cid, Kind kind = Talk);
};
