#pragma once
#include "base/value.h"

// Tests hear of fields that an object lacks when somebody reads them. The game as players have it is built without.
inline void (*tellMissing)(const Value& object, std::string_view field) = nullptr;
