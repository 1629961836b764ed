#pragma once
#include "net/Message.h"

struct Insured {
    int32_t seq = 0, count = 0;
};
