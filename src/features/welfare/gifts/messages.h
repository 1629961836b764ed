#pragma once
#include "net/Message.h"

struct DayTime {
    int32_t id = 0, time = 0;
};
