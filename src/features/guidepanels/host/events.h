#pragma once
#include "base/event.h"

namespace Events {

inline constexpr EventOf<bool> upnpchdview_visible{"upnpchdview_visible"};  // tasks

}  // namespace Events
