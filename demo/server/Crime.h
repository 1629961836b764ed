#pragma once
#include "Role.h"

namespace demo {

// Where players live side by side: neither in a dungeon nor in a battle.
bool isInTheOpen(Role& role);

}  // namespace demo
