#pragma once
#include "base/value.h"

// Some scenes are open for some hours of the day only. Seconds that this one still is, `now` seconds after midnight; 0
// outside of its hours.
int32_t openLeft(int32_t scene, int32_t now);
// The same of an event, by its two hours such as [930, 1200].
int32_t openLeft(const Value& hours);
