#pragma once
#include "gamedata/ItemRecord.h"
#include "Role.h"

namespace demo {

// Sends the attributes that were infused into stones. The client stores them by the stones' slots. `items` may also
// contain other items, which are ignored.
void tellInfused(Role& role, const std::vector<ItemRecord>& items);

}  // namespace demo
