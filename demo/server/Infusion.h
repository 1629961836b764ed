#pragma once
#include "gamedata/ItemRecord.h"
#include "Role.h"

namespace demo {

// What was worked into the stones among these things, whoever has them: the client knows it by their slots.
void tellInfused(Role& role, const std::vector<ItemRecord>& items);

}  // namespace demo
