#pragma once
#include "base/value.h"

// Calculates with activities that are repeated after a number of days, such as weekly goals and seasons. `day` is a day
// since the server was opened, where the first day is 1.
struct Period {
    // Returns the group of rows that is used on this day. `groups` is a table of groups, and the first row of each
    // contains the range of its days in the column "open_day". After the last range the last group is used.
    static const Value& rows(const Value& groups, int32_t day);
    // The day within a period of `length` days. The first day is 1.
    static int32_t dayOf(int32_t day, int32_t length) { return (day - 1) % length + 1; }
    // The number of days for which a group of rows is used.
    static int32_t length(const Value& rows);
    // The seconds until the present period of `length` days ends.
    static int64_t left(int32_t length);
    // The factor for rewards on this day. `days` contains ranges of days, and `rates` the factor for each, where 10000
    // means 1. On all other days it is 1.
    static double rate(const Value& rates, const Value& days, int32_t day);
    // Returns the numbers of items in a reward, multiplied by the factor for this day. The columns "double" and
    // "kaifuday" of `row` contain the factors and the range of days for each.
    static Value scaled(const Value& counts, const Value& row, int32_t day);

    // Each row needs a certain experience. Returns how many rows a player with the experience `exp` has reached.
    static int32_t reached(const Value& rows, int64_t exp);
    // Returns the price for a player who has already bought something `bought` times. `prices` contains the price of
    // the first purchase, of the second one and so on. If there are more purchases than prices, the last price is used.
    static int32_t price(const Value& prices, int32_t bought);
};
