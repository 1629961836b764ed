#pragma once
#include "base/event.h"
#include "world/entities/ThingMap.h"

#include <string>

// Raises the events from which scripts draw their own small maps: a thing has come into view, has moved or has left the
// view.
struct SmallMaps {
    // Each event has the id of the thing, the first two also its place in pixels of the map, and the first one its
    // kind.
    static constexpr EventOf<std::string, double, double, int32_t> minaddthing{"minaddthing"};
    static constexpr EventOf<std::string, double, double> minmapthingmove{"minmapthingmove"};
    static constexpr EventOf<std::string> minmapdelthing{"minmapdelthing"};

    // The id by which scripts know a thing: its type and its number in the form "1_5k".
    static std::string idOf(ThingKey key);

    static void came(const Thing& thing);
    static void moved(const Thing& thing);
    static void went(const Thing& thing);
};
