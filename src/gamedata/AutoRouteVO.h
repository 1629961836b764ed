#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <optional>

// Where the player shall go by himself. Tasks, maps and lists ask for it with the event "player_automove".
struct AutoRouteVO {
    int32_t sceneId = -1;
    int32_t thingId = -1;  // by its row; 100 is a companion of a story, 101 the first corpse that can be searched
    std::optional<MapPoint> absolute;
    std::optional<Cell> cell;
    bool operator==(const AutoRouteVO&) const = default;
};
