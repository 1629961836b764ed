#pragma once
#include "base/value.h"

// What escorting a cart is about: part "single" of the table "escort".
const Value& escortRules();

// What a cart of a quality brings: ids and counts. On some days of the server it is more.
struct CartAward {
    Value items, counts;
};
CartAward awardOf(int32_t quality, double factor = 1);
CartAward awardOn(int32_t day, int32_t quality, double factor = 1);
// Hours of a day in which it brings twice as much.
int32_t escortRate(int32_t otherSort);
