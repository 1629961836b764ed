#pragma once
#include "Role.h"

namespace demo {

// Gives the player experience for his battle pass (战令).
void gainPassExp(Role& role, int32_t gain);

}  // namespace demo
