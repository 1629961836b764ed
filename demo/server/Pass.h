#pragma once
#include "Role.h"

namespace demo {

// Experience of the battle pass.
void gainPassExp(Role& role, int32_t gain);

}  // namespace demo
