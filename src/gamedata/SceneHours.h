#pragma once
#include "base/value.h"

// Some scenes are open for some hours of the day only. Seconds that this one still is, `now` seconds after midnight; 0
// outside of its hours.
int32_t openLeft(int32_t scene, int32_t now);
// The same of an event, by its two hours such as [930, 1200].
int32_t openLeft(const Value& hours);

// Seconds until the next one of some times of day, such as 1930. Behind the last one that is the first of tomorrow.
int32_t secondsToNext(const Value& times);
