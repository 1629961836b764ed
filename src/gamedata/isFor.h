#pragma once
#include <cstdint>

class Value;

// Whether an item is made for the class `job` and for the gender of this client's player. `item` is its row in the
// table "item".
bool isFor(const Value& item, int32_t job);
