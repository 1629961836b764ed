#pragma once
#include "base/value.h"

// Applies a parameter object: the parameters file, the launch parameters, the launcher's test object or the entry of
// the chosen server. All connection fields are replaced; what the object lacks gets its built-in default.
void GetParams(const Value& parameters);
