#pragma once
#include "gamedata/Definitions.h"

// The rules for escorts of a single player, from the table "escort".
const Value& escortRules();

// The rewards for a cart: the ids of the items and their counts.
struct CartAward {
    Value items, counts;
};
// The rewards for a cart of this quality, multiplied by `factor`. awardOn() also counts the days since the server's
// opening, because on some of them the player gets more.
CartAward awardOf(int32_t quality, double factor = 1);
CartAward awardOn(int32_t day, int32_t quality, double factor = 1);
// How an escort can end. Some activities double the rewards for only one of the two endings. The values are the numbers
// of these activities in the column "sort" of the table "activity".
enum EscortEnding : int32_t { RobbedHours = 23, ArrivedHours = 30 };
// By how much the rewards are multiplied: 2 while an activity for this ending is on, otherwise 1. `isOn` says whether
// the activity of a row is on.
template <class F> int32_t escortRate(EscortEnding ending, F isOn) {
    constexpr int32_t allEndings = 4;
    for (const Value::Field& row : table("activity").fields()) {
        int32_t sort = row.value.i("sort");
        bool isForEnding = sort == allEndings || sort == ending;
        if (isForEnding && isOn(row.value)) return 2;
    }
    return 1;
}
int32_t escortRate(EscortEnding ending);  // for the present moment
