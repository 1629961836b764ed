#pragma once
#include "base/value.h"

class List;

// A place of a ranking: who has it, and what it brings.
struct RankedPlace {
    Value items, counts;
    std::string name;  // empty while nobody has earned it
};

// How his own place is written: from 1, or none.
std::string placeText(int64_t place);

void showPlaces(List& list, const std::vector<RankedPlace>& places);
