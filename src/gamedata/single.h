#pragma once
#include "base/value.h"

// What is always a single one stands in some tables as it is, and in others in a list.
inline const Value& single(const Value& told) { return told.size() ? told[0] : told; }
