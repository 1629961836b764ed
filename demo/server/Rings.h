#pragma once
#include "Role.h"

namespace demo {

// The level that the special rings of a character have in common.
int32_t ringLevel(const Role& role);

}  // namespace demo
