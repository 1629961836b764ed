#pragma once
#include "base/value.h"

#include <vector>

// So many of an item.
struct ItemCount {
    int32_t cid = 0, count = 0;
};

// As tables write them: a list of the items, and one of how many there are of each.
std::pair<Value, Value> listsOf(const std::vector<ItemCount>& items, int32_t times = 1);
