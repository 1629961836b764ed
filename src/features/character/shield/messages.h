#pragma once
#include "net/Message.h"

#include <cstdint>

// The shield of inner power (内功), which absorbs a part of the damage that the player would take.
struct ShieldRecord {
    int32_t lvl = 0, shieldMP = 0;
    int64_t lucky = 0;  // experience towards the next level
    int32_t maxNeiGongMP = 0;
};
inline constexpr Command<ShieldRecord()> askShield{101119};
