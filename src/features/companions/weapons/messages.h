#pragma once
#include <cstdint>
#include <vector>

struct DivineWeapon {
    int32_t id, xlvl, jlvl;  // stars and tier
};
struct WeaponProgress {
    int32_t id, bsnum;  // bosses that were defeated for it
};
struct WeaponRecord {  // 501141
    std::vector<DivineWeapon> list;
    std::vector<WeaponProgress> list2;
    int32_t worn;
};
