#pragma once
#include "gamedata/ItemDataManager.h"

// Refining equipment (打造). Some pieces can be refined, level by level, while the player wears them. Each level
// increases the attributes of the piece by a percentage.
struct DaZaoDatas {
    using Equip = ItemDataManager::Equip;

    static const Value& getjosn();                                                       // the whole table
    static const Value& levelsOf(const EquipVO& equip) { return getjosn()[equip.cid]; }  // one row for each level
    static std::vector<Equip> getListItem();                // the worn pieces that can be refined
    static bool canRefine(const EquipVO& equip);            // whether the player has the material for the next level
    static bool isBools(int32_t material, int32_t amount);  // whether he has that much of the material
    static int getSeleInde();  // the index in getListItem() of the first piece that he can refine now, or 0
    // By how much refining to this level increases the attributes: 0.25 stands for 25 %.
    static double getDaZaoNum(int32_t cid, int32_t level);
};
