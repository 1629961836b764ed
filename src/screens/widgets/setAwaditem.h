#pragma once
#include "gamedata/ItemCount.h"

class BaseBoxpanel;

// Shows in a grid what of a reward the player can get: lists of ids and of counts, as tables have them. What is for
// another class or for the other gender is passed over, unless all are to be seen.
void setAwaditem(BaseBoxpanel& grid, const Value& items, const Value& counts, bool isSuited = true);
void setAwaditem(BaseBoxpanel& grid, const std::vector<ItemCount>& items, int32_t times = 1);
// The same for what the player has won already: he can't hand it on.
void setBoundAward(BaseBoxpanel& grid, const Value& items, const Value& counts);
