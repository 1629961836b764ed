#pragma once
#include "gamedata/DragVO.h"
#include "gamedata/LevelSuits.h"

// A part of the body on which a player wears equipment. He improves the part itself, so the improvements stay when he
// puts on another piece.
struct WornPlace {
    const UsData* wearer = nullptr;  // null if nobody wears the item
    int32_t index = 0;               // the part, from 1 to 11; 0 if this part can't be improved
    int32_t reglvl = 0;              // the level to which it is enhanced
    int32_t spirit = 0;              // the level of its holy spirit (圣灵)
    int32_t awakened = 0;            // the level to which it is awakened (启灵), see awakenedTo()
    int32_t stones = 0;              // the number of gems in it
    std::vector<Washed> washed;      // additional attributes
    std::vector<Washed> infused;     // the attributes of its infused stone (注灵)
};

// The part on which an item is worn. If nobody wears it, or if the other player who wears it isn't shown any more, the
// result has no wearer.
WornPlace placeOf(const EquipVO& item);

// The level to which the part of an item is awakened. The item itself limits this level.
int32_t awakenedTo(const EquipVO& item, const UsData& wearer);
// The level of the holy spirit (圣灵) of a part of the body. `index` is the part, from 1 to 11.
int32_t spiritAt(int32_t index, const UsData& wearer);
// The equipment that a player wears with one of his classes, by its index. Of another player only the first and the
// present class are known.
std::vector<std::shared_ptr<EquipVO>> wornBy(const UsData& player, size_t set);
// The levels that count for a set of this kind.
std::vector<int32_t> levelsOf(LevelSuits::Kind kind, const UsData& player);
