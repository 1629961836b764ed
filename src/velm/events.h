#pragma once
#include "base/event.h"

namespace Events {

// Sent when RenderManager::renderAll() has run all postponed callbacks, right before the frame is drawn. Only scripts
// listen to it.
inline constexpr EventOf<> renderCompleted{"renderCompleted"};

}  // namespace Events
