#pragma once
#include <cstdint>
#include <string>

// The first and the last day of an activity as a text for its page. With `withClock` the time of day is added.
std::string activityTime(int32_t hid, bool withClock = false);
// The seconds until an activity ends, or 0 for one that never ends.
int64_t activityLeft(int32_t hid);
