#pragma once
#include "net/Message.h"

// A number of the server for something that depends on the day. Only scripts use it.
struct DayTime {
    int32_t id = 0, time = 0;
};
