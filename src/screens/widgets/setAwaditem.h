#pragma once
#include "gamedata/ItemCount.h"

class BaseBoxpanel;

// Shows a reward in a grid. `items` and `counts` are two lists of the same length, as in tables. With `isSuited` only
// the items for the player's class and gender are shown.
void setAwaditem(BaseBoxpanel& grid, const Value& items, const Value& counts, bool isSuited = true);
// Shows a list of items as a reward in a grid. The count of each item is multiplied by `times`.
void setAwaditem(BaseBoxpanel& grid, const std::vector<ItemCount>& items, int32_t times = 1);
// Shows all items of a reward as bound: the player can't give them to others.
void setBoundAward(BaseBoxpanel& grid, const Value& items, const Value& counts);
