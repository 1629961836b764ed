#pragma once
#include "base/value.h"

class List;

// A place of a ranking: who has it, and what it brings.
struct RankedPlace {
    Value items, counts;
    std::string name;  // empty while nobody has earned it
};

void showPlaces(List& list, const std::vector<RankedPlace>& places);
