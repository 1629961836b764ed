#pragma once
#include "base/event.h"

#include <vector>

struct ActivityRecord;

namespace Events {

// The server has sent which items players have handed in.
inline constexpr EventOf<std::vector<ActivityRecord>> r_huishouactivityjilu{"r_huishouactivityjilu"};

}  // namespace Events
