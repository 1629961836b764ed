#pragma once
#include "base/event.h"

namespace Events {

// With true the tasks are shown at the left edge of the main screen, with false the guide to the scene.
inline constexpr EventOf<bool> upnpchdview_visible{"upnpchdview_visible"};

}  // namespace Events
