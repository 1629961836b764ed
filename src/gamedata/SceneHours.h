#pragma once
#include "base/value.h"

// For a scene that is only open at some hours of the day: how many seconds it is still open. `now` is the time in
// seconds since midnight. 0 if the scene is closed.
int32_t openLeft(int32_t scene, int32_t now);
// How many seconds an activity still lasts today; 0 if it isn't running. `hours` are its beginning and end, such as
// [930, 1200] for 9:30 to 12:00.
int32_t openLeft(const Value& hours);

// The seconds until the next of several times of day, such as 1930 for 19:30. After the last one it is the first one of
// tomorrow.
int32_t secondsToNext(const Value& times);
