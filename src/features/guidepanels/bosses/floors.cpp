/*
 * Searches the present scene for an exit to a higher floor, and failing that for an NPC whose type
 * has a row in "post".
 */
#include "features/guidepanels/bosses/nextFloor.h"

#include "gamedata/Definitions.h"
#include "gamedata/RouteTarget.h"
#include "world/map/MapUtil.h"

// Floors have numbers one behind the other.
std::optional<AutoRouteVO> nextFloor() {
    // From scene 200, only exits to 201 through 249 count.
    constexpr int32_t floors = 50;
    int32_t here = MapUtil::here();
    const Value& scene = MapUtil::getScene();
    std::optional<AutoRouteVO> next;
    // If several exits qualify, the last one listed wins.
    for (const Value& exit : scene["exits"].items())
        if (int32_t to = exit.i("id"); to > here && to < here + floors)
            next = {.sceneId = here, .cell = Cell{exit.i("posX"), exit.i("posY")}, .exitId = to};
    if (next) return next;
    // The first match ends the search, even if its route is empty.
    for (const Value::Field& npc : scene["npc"].fields())
        if (!table("post")[table("robot")[npc.key.i()].i("type")].isNull())
            return RouteTarget{.scene = here, .thing = npc.key.i()}.route();
    return {};
}
