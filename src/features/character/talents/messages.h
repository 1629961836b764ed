/*
 * A plain record of two numbers, both zero until filled.
 */
#pragma once
#include "net/Message.h"

struct TalentRecord {
    int32_t level = 0, points = 0;
};
