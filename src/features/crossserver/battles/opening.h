#pragma once
#include "base/value.h"

#include <string>

// The rows with the rules of the zombies' siege and of the battle of the camps, from the table "kf_battle".
const Value& siegeTerms();
const Value& campTerms();
// Returns as text when a battleground opens. `terms` is the row of the battleground in the table "kf_battle".
std::string openingOf(const Value& terms);
