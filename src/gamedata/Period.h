#pragma once
#include "base/value.h"

// What comes again and again, counted by the player's days: goals of a week, seasons.
struct Period {
    // Of groups of rows, those of a day: the first row of a group has its days in "open_day". Later days have the last.
    static const Value& rows(const Value& groups, int32_t day);
    // The day within a round of so many days; both count from 1.
    static int32_t dayOf(int32_t day, int32_t length) { return (day - 1) % length + 1; }
    static int32_t length(const Value& rows);  // of a round, in days
    static int64_t left(int32_t length);       // until the player's round ends, in seconds
    // By how much rewards are larger on this day: of the first span of days that it lies in.
    static double rate(const Value& rates, const Value& days, int32_t day);
    // Counts as they are on this day, by the rates of their row ("double") and its spans of days ("kaifuday").
    static Value scaled(const Value& counts, const Value& row, int32_t day);

    // How many of the rows are reached with so much experience, and the price of what was bought so often: behind the
    // end of the list it stays as it is.
    static int32_t reached(const Value& rows, int64_t exp);
    static int32_t price(const Value& prices, int32_t bought);
};
