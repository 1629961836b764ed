#pragma once
#include "base/event.h"
#include "world/entities/ThingMap.h"

#include <string>

// What is told of those who come into view, walk and go out of it: by their ids, with places in pixels. Small maps of
// scripts need it.
struct SmallMaps {
    static constexpr EventOf<std::string, double, double, int32_t> minaddthing{"minaddthing"};  // and the kind
    static constexpr EventOf<std::string, double, double> minmapthingmove{"minmapthingmove"};
    static constexpr EventOf<std::string> minmapdelthing{"minmapdelthing"};

    // "1_5k", by which scripts find it as well.
    static std::string idOf(ThingKey key);

    static void came(const Thing& thing);
    static void moved(const Thing& thing);
    static void went(const Thing& thing);
};
