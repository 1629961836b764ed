#pragma once
#include "base/event.h"

#include <string>

class Thing;

// What small maps of scripts hear of those who stand in the scene: by their ids, with places in pixels.
struct SmallMaps {
    static constexpr EventOf<std::string, double, double, int32_t> minaddthing{"minaddthing"};  // and the kind
    static constexpr EventOf<std::string, double, double> minmapthingmove{"minmapthingmove"};
    static constexpr EventOf<std::string> minmapdelthing{"minmapdelthing"};

    static void came(const Thing& thing);
    static void moved(const Thing& thing);
    static void went(const Thing& thing);
};
