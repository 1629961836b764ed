#pragma once
#include <cstdint>

class Value;

// Whether an item can be used by this class and by the player's gender. `item` is its row in the table "item".
bool isFor(const Value& item, int32_t job);
