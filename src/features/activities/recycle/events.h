#pragma once
#include "base/event.h"

#include <vector>

struct ActivityRecord;

namespace Events {

inline constexpr EventOf<std::vector<ActivityRecord>> r_huishouactivityjilu{"r_huishouactivityjilu"};

}  // namespace Events
