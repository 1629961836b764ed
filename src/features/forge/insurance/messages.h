#pragma once
#include "net/Message.h"

// A piece of equipment, and how many insurances it has now.
struct Insured {
    int32_t seq = 0, count = 0;
};
