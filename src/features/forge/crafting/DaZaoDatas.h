#pragma once
#include "gamedata/ItemDataManager.h"

// Some equipment can be made finer, level by level, while it is worn. Each level adds a share to what it gives.
struct DaZaoDatas {
    using Equip = ItemDataManager::Equip;

    static const Value& getjosn();
    static const Value& levelsOf(const EquipVO& equip) { return getjosn()[equip.cid]; }
    static std::vector<Equip> getListItem();  // what the player wears of it
    static bool singleBool(const EquipVO& equip);
    static bool isBools(int32_t material, int32_t amount);
    static int getSeleInde();
    static double getDaZaoNum(int32_t cid, int32_t level);
};
