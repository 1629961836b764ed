#pragma once
#include <cstdint>

class Value;

// Whether an item is for this class and for the player's gender, by its row.
bool isFor(const Value& item, int32_t job);
