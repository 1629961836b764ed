#pragma once
#include "base/value.h"

#include <string>

// The rows of the siege by the dead and of the battle of two camps.
const Value& siegeTerms();
const Value& campTerms();
// When a battleground is open, by its row: the window of the day, or how long a young server has to wait for it.
std::string openingOf(const Value& terms);
