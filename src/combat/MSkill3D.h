#pragma once
#include "velm/StageObj.h"

// Where a skill lies on the bar of the main screen, from 0 to 3: the upper left corner of its button.
UIPoint getBtnPoint(int index);
// Whether the list of players nearby lies open, where the activities unfold.
bool isNearbyShown();
void hideNearby();
