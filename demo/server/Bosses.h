#pragma once
#include "gamedata/Scenes.h"
#include "Thing.h"

#include <vector>

struct ItemRecord;

namespace demo {

// Where bosses are there once a day, or at their hours.
inline bool isRing(int32_t scene) { return scene / 100 == MAP_JIDOUBOSS / 100; }

// Takes so many scrolls, which doors to bosses ask for. False, and none are taken, when he has fewer.
bool useBossScrolls(Role& role, int32_t count);

// How hard a boss is, from 1 to 5.
int32_t starsOf(const Value& robot);

// Tells everybody who asks what bosses have left, if it is something rare.
void noteDrops(const Monster& boss, int64_t killer, const std::vector<ItemRecord>& items);

}  // namespace demo
