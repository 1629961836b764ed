#pragma once
#include "gamedata/Definitions.h"

// What escorting a cart is about: part "single" of the table "escort".
const Value& escortRules();

// What a cart of a quality brings: ids and counts. On some days of the server it is more.
struct CartAward {
    Value items, counts;
};
CartAward awardOf(int32_t quality, double factor = 1);
CartAward awardOn(int32_t day, int32_t quality, double factor = 1);
// In the hours of some activities it brings twice as much; those of `otherSort` are for one way of ending.
enum EscortEnding : int32_t { RobbedHours = 23, ArrivedHours = 30 };
template <class F> int32_t escortRate(EscortEnding ending, F isOn) {
    constexpr int32_t allEscorts = 4;
    for (const Value::Field& row : table("activity").fields())
        if (int32_t sort = row.value.i("sort"); (sort == allEscorts || sort == ending) && isOn(row.value)) return 2;
    return 1;
}
int32_t escortRate(EscortEnding ending);  // now
