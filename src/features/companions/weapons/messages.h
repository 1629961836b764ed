#pragma once
#include <cstdint>
#include <vector>

struct DivineWeapon {
    int32_t id = 0, xlvl = 0, jlvl = 0;  // stars and tier
};
struct WeaponProgress {
    int32_t id = 0, bsnum = 0;  // bosses that were defeated for it
};
struct WeaponRecord {  // 501141
    std::vector<DivineWeapon> list;
    std::vector<WeaponProgress> list2;
    int32_t worn = 0;
};
