#pragma once
#include "Role.h"

namespace demo {

// Where players live side by side: neither in a dungeon nor in a battle.
bool isInTheOpen(Role& role);
// A murderer who hasn't stopped. He loses more when he falls.
bool isRed(const Role& role);

}  // namespace demo
