#pragma once
#include "base/value.h"

#include <string>

// When a battleground is open, by its row: the window of the day, or how long a young server has to wait for it.
std::string openingOf(const Value& terms);
