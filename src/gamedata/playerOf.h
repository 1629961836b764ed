#pragma once
#include "gamedata/ThingData.h"

struct WornPiece {
    int32_t seq = 0, cid = 0;
};
// Somebody of whom no more is known than what he looks like.
UsData playerOf(int32_t gender, int32_t faction, const std::vector<WornPiece>& worn);
// The side that a role is on in the guild city, from 1 to 8.
int32_t sideOf(int64_t role);
