#pragma once
#include "base/clock.h"

#include <cstdint>

// A state that somebody is in for a while, good or bad.
struct StateVO {
    enum Id : int32_t { HOOK = 29, VIP_EXPE = 127, VIPBUFF = 151, VIP1 = 172, VIP9 = 180 };
    static bool isVip(int32_t id) { return id >= VIP1 && id <= VIP9; }
    static bool isUiEff(int32_t id) { return id >= 52 && id <= 55; }  // shown in a row over the head
    static bool isDaojishi(int32_t id) { return id == 31; }

    int64_t targetId = 0;
    int32_t id = 0;
    double value = 0, value1 = 0, value2 = 0;
    int32_t leftTime = 0;               // seconds, when it came
    double setTime = CacheTimer::time;  // when it came
    double left() const { return leftTime - (CacheTimer::time - setTime) / 1000; }

    bool isDraw = false;  // it is seen
};
