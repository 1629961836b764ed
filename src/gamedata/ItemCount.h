#pragma once
#include "base/value.h"

#include <vector>

// A number of items of a kind.
struct ItemCount {
    int32_t cid = 0, count = 0;
};

// Converts the items to two lists, as tables contain them: the ids, and the number of each. The numbers are multiplied
// by `times`.
std::pair<Value, Value> listsOf(const std::vector<ItemCount>& items, int32_t times = 1);
