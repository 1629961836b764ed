#pragma once
#include "base/event.h"

namespace Events {

// For scripts.
inline constexpr EventOf<> renderCompleted{"renderCompleted"};  // what was put off until the next picture is done

}  // namespace Events
