/*
 * Unregisters and looks up listeners by event, without adding map entries.
 */
#include "velm/UIEvent.h"

void Signals::remove(UIEvent event, const Callback& callback) {
    if (auto listeners = listeners_.find(event); listeners != listeners_.end()) listeners->second.remove(callback);
}

bool Signals::has(UIEvent event) const {
    auto listeners = listeners_.find(event);
    // An entry can be empty, since remove() leaves it in the map.
    return listeners != listeners_.end() && !listeners->second.empty();
}
