#pragma once
#include "base/value.h"

// Called when code reads a field that the object doesn't have. Tests set it, to find misspelt names. Release builds
// never call it.
inline void (*tellMissing)(const Value& object, std::string_view field) = nullptr;
