#pragma once
#include "Role.h"

namespace demo {

// The common level of a character's special rings (特戒).
int32_t ringLevel(const Role& role);

}  // namespace demo
