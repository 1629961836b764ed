#pragma once
#include <cstdint>
#include <string>

// From when to when an activity runs, as its page tells it.
std::string activityTime(int32_t hid, bool withClock = false);
// Until its last day ends, or as long as it lasts, in seconds. 0 for what always runs.
int64_t activityLeft(int32_t hid);
