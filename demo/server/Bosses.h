#pragma once
#include "gamedata/Scenes.h"
#include "Thing.h"

#include <vector>

struct ItemRecord;

namespace demo {

// Whether this is a scene of the boss arena, where bosses appear once a day or at certain hours.
inline bool isRing(int32_t scene) { return scene / 100 == MAP_JIDOUBOSS / 100; }

// Takes the scrolls that a player pays for the way to a boss. Returns false and takes nothing if he has too few.
bool useBossScrolls(Role& role, int32_t count);

// How difficult a boss is, from 1 to 5 stars. `monster` is its row in the table "robot".
int32_t starsOf(const Value& monster);

// Stores the rare items that a defeated boss has dropped. The client lists them in the window of the bosses.
void noteDrops(const Monster& boss, int64_t killer, const std::vector<ItemRecord>& items);

}  // namespace demo
