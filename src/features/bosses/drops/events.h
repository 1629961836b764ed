/*
 * Carries the list of rare drops to its listeners.
 */
#pragma once
#include "base/event.h"

#include <vector>

// Handlers that read a drop need the full definition.
struct RareDrop;

namespace Events {

inline constexpr EventOf<std::vector<RareDrop>> r_jipindiaoluo{"r_jipindiaoluo"};

}  // namespace Events
