#pragma once
#include "base/value.h"

// Returns how many seconds a scene stays open that is only open at some hours of the day; 0 if it is closed. `now` is
// the time in seconds since midnight.
int32_t openLeft(int32_t scene, int32_t now);
// Returns how many seconds an activity still lasts today; 0 if it isn't running. `hours` contains its beginning and its
// end, such as [930, 1200] for 9:30 to 12:00.
int32_t openLeft(const Value& hours);

// Returns the seconds until the next of several times of the day. `times` contains numbers such as 1930 for 19:30. When
// all of them are over for today, the first time of tomorrow is used.
int32_t secondsToNext(const Value& times);
