#pragma once
#include "net/Message.h"

#include <cstdint>

// The shield of inner power, which takes a part of what strikes its owner.
struct ShieldRecord {
    int32_t lvl = 0, shieldMP = 0;
    int64_t lucky = 0;  // experience towards the next level
    int32_t maxNeiGongMP = 0;
};
inline constexpr Command<ShieldRecord()> askShield{101119};
