#pragma once
#include "base/value.h"

class List;

// A place in a ranking, with its reward.
struct RankedPlace {
    Value items, counts;  // the reward, as two lists of the same length
    std::string name;     // of the player, or empty while nobody has this place
};

// The player's own place as a text. The first place is 1. Smaller numbers mean that he isn't ranked.
std::string placeText(int64_t place);

void showPlaces(List& list, const std::vector<RankedPlace>& places);
