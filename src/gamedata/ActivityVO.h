#pragma once
#include "base/value.h"

// An event that the operator runs for some days.
struct ActivityVO {
    int32_t id = 0, type = 0, viewType = 0, index = 0;
    std::string name, desc, info;
    int32_t awardTime = 0, overTime = 0;  // from and to, in seconds of the server
    Value itemObjArr;                     // what it brings
    int32_t myIndex = 0, mycondition = 0, myrecharge = 0;
    int32_t tishiNum = 0;  // 1 when something can be claimed
};
