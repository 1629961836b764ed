#pragma once
#include "base/value.h"

#include <string>

// The rows with the rules of the zombies' siege and of the battle of the camps, from the table "kf_battle".
const Value& siegeTerms();
const Value& campTerms();
// Returns as text when a battleground opens: the hours of the day, with the week day if it isn't today. On a young
// server it says in how many days the battleground opens for the first time. `terms` is its row in "kf_battle".
std::string openingOf(const Value& terms);
