#pragma once
#include "gamedata/ThingData.h"

struct WornPiece {
    int32_t seq = 0, cid = 0;
};
// Creates the data of a player of whom only the gender, the class and the equipment are known, to show his model.
UsData playerOf(int32_t gender, int32_t faction, const std::vector<WornPiece>& worn);
// The players of the guild city are divided into eight sides. Returns the side of a player, from 1 to 8. `role` is the
// id of his character.
int32_t sideOf(int64_t role);
