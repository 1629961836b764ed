#pragma once
#include "velm/UIBase3D.h"

// What a player would mind in how a screen is laid out: texts that run out of their room, buttons that a thumb misses,
// and things to read or tap that lie on one another. What is hidden doesn't count. Layouts within the screen may lie on
// the same place, unless it is shown as it is played: then nobody would see all of them.
std::vector<std::string> blemishes(const UIBase3D& screen, bool isPlayed = false);

// Views that take turns lie on the same place, and the screen hides all but one. Leaves the first of them.
void showFirstInTurn(UIBase3D& screen);

// Gives all lists three times the rows that they have room for, and names those whose last row can't be reached.
std::vector<std::string> listsThatEndTooEarly(UIBase3D& screen);

// Lists get as many rows as they have room for, and texts that wait for a number get one.
void fillWithSamples(UIBase3D& screen);
