#pragma once
#include <cstdint>
#include <string>

// From when to when an activity runs, as its page tells it.
std::string activityTime(int32_t hid, bool withClock = false);
