#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

struct DivineWeapon {
    int32_t id = 0, xlvl = 0, jlvl = 0;  // stars and tier
};
struct WeaponProgress {
    int32_t id = 0, bsnum = 0;  // bosses that were defeated for it
};
struct WeaponRecord {
    std::vector<DivineWeapon> list;
    std::vector<WeaponProgress> list2;
    int32_t worn = 0;
};
inline constexpr Command<WeaponRecord()> listWeapons{101141};

inline constexpr Command<void(int32_t id)> wakeWeapon{101142};
inline constexpr Command<void(int32_t id)> raiseWeaponStar{101143};
inline constexpr Command<void(int32_t id)> raiseWeaponTier{101144};
inline constexpr Command<int32_t(int32_t id)> wearWeapon{101145};
