#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <optional>

// The goal of an automatic walk. Tasks, maps and lists send it with the event "player_automove", and then the player's
// character walks there without further taps.
struct AutoRouteVO {
    int32_t sceneId = -1;
    // The monster, NPC or plant to which the character walks, as the id of its row, or one of these: 100 is the
    // companion in a story, and 101 the nearest corpse that can be searched. With 0 he only walks to the place.
    int32_t thingId = 0;
    static constexpr int32_t anyMonster = -1;
    // The place in the scene, in pixels or as a cell.
    std::optional<MapPoint> absolute;
    std::optional<Cell> cell;
    int32_t task = 0;  // the task for which he walks there; 0 without one
    bool operator==(const AutoRouteVO&) const = default;
};
