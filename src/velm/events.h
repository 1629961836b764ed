#pragma once
#include "base/event.h"

namespace Events {

// For scripts: sent when RenderManager::renderAll() has run all postponed callbacks, right before the frame is drawn.
inline constexpr EventOf<> renderCompleted{"renderCompleted"};

}  // namespace Events
