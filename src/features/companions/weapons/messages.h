#pragma once
#include "net/Message.h"

#include <cstdint>
#include <vector>

// A divine weapon that the player has activated, with its stars and its tier.
struct DivineWeapon {
    int32_t id = 0, xlvl = 0, jlvl = 0;
};
// How many bosses the player has defeated for a weapon that he hasn't activated yet.
struct WeaponProgress {
    int32_t id = 0, bsnum = 0;
};
struct WeaponRecord {
    std::vector<DivineWeapon> list;
    std::vector<WeaponProgress> list2;
    int32_t worn = 0;  // the id of the weapon that the player carries; 0 for none
};
inline constexpr Command<WeaponRecord()> listWeapons{101141};

// The commands activate a weapon, give it the next star or the next tier, and make the player carry it.
inline constexpr Command<void(int32_t id)> wakeWeapon{101142};
inline constexpr Command<void(int32_t id)> raiseWeaponStar{101143};
inline constexpr Command<void(int32_t id)> raiseWeaponTier{101144};
inline constexpr Command<int32_t(int32_t id)> wearWeapon{101145};
