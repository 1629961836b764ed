#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <optional>

// Where the player shall go by himself. Tasks, maps and lists ask for it with the event "player_automove".
struct AutoRouteVO {
    int32_t sceneId = -1;
    // By its row; 100 is a companion of a story, 101 the first corpse that can be searched. Without one he only goes
    // there.
    int32_t thingId = 0;
    static constexpr int32_t anyMonster = -1;
    std::optional<MapPoint> absolute;
    std::optional<Cell> cell;
    int32_t task = 0;  // that leads him there, 0 when he goes for something else
    bool operator==(const AutoRouteVO&) const = default;
};
