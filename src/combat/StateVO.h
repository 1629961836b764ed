#pragma once
#include "base/clock.h"

#include <cstdint>

// A state of a player, pet or monster, such as a buff, a poison or a VIP level. Most states end after some time.
struct StateVO {
    enum Id : int32_t { HOOK = 29, VIP_EXPE = 127, VIPBUFF = 151, VIP1 = 172, VIP9 = 180 };
    static bool isVip(int32_t id) { return id >= VIP1 && id <= VIP9; }
    static bool isUiEff(int32_t id) { return id >= 52 && id <= 55; }  // has a sign over the head
    static bool isDaojishi(int32_t id) { return id == 31; }           // has a countdown over the head

    int64_t targetId = 0;  // whose state it is
    int32_t id = 0;        // the row in the table "state"
    double value = 0, value1 = 0, value2 = 0;
    int32_t leftTime = 0;               // seconds until the end, counted from `setTime`; 0 for a state without an end
    double setTime = CacheTimer::time;  // frame clock when the server sent the state
    double left() const { return leftTime - (CacheTimer::time - setTime) / 1000; }

    bool isDraw = false;  // has a visible effect
};
