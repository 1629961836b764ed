#pragma once
#include "velm/StageObj.h"

// The upper left corner of a skill's button on the main screen. `index` is its place on the bar, from 0 to 3.
UIPoint getBtnPoint(int index);
// The list of players nearby opens in the same place as the list of activities, so only one of them can be open.
bool isNearbyShown();
void hideNearby();
