#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/LevelSuits.h"

// The place in which somebody wears an item. It grows on its own, whatever is worn there.
struct WornPlace {
    const UsData* wearer = nullptr;
    int32_t index = 0;     // from 1 to 11 where it can grow, else 0
    int32_t reglvl = 0;    // enhancement
    int32_t spirit = 0;    // level of the holy spirit
    int32_t awakened = 0;  // as far as the item can follow
    int32_t stones = 0;    // soul stones that are set into it
    std::vector<Washed> washed;
    std::vector<Washed> infused;  // by the stone that lies in it
};

// Without a wearer when the item lies somewhere, or when no window shows him any more.
WornPlace placeOf(const EquipVO& item);

// What an item has of the awakening of its place: as far as it can follow.
int32_t awakenedTo(const EquipVO& item, const UsData& wearer);
// The level of the holy spirit in a place, from 1 to 11.
int32_t spiritAt(int32_t index, const UsData& wearer);
// What a player wears with one of his classes. Of others only the first and the present one are known.
std::vector<std::shared_ptr<EquipVO>> wornBy(const UsData& player, size_t set);
// What of a player counts for a set.
std::vector<int32_t> levelsOf(LevelSuits::Kind kind, const UsData& player);
