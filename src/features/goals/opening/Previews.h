#pragma once
#include "base/value.h"

#include <vector>

// What the game opens for the player one day, from the first on: the rows of the table "kaiqitishi".
struct Previews {
    static const std::vector<Value>& all();
    // His level and the day of the server don't allow it yet.
    static bool isLocked(const Value& row);
    static int daysLeft(const Value& row);         // 0 when only a level is missing
    static int64_t secondsLeft(const Value& row);  // until that day begins
    static int next();                             // the first that is locked; -1 when all are open
};
