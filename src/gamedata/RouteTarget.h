#pragma once
#include "gamedata/AutoRouteVO.h"

#include <string>
#include <string_view>
#include <vector>

// A place in the text of a task. The text contains it in parentheses: "(10110,500910001,30,12)" means the scene 10110,
// the monster 500910001 and the cell 30, 12. If the thing is 0, the place is the cell.
struct RouteTarget {
    // Things that have no row in a table: the companion in a story, and the corpse of a monster.
    static constexpr int32_t companion = 100, corpse = 101;

    int32_t scene = 0, thing = 0, x = 0, y = 0;
    size_t at = 0, size = 0;  // the index and the length in the text

    // All places in a text.
    static std::vector<RouteTarget> in(std::string_view text);

    // The goal for walking there. Empty if the table of the scene doesn't contain the thing.
    std::optional<AutoRouteVO> route() const;
    // The name of the thing, or of the scene if there is no thing.
    std::string name() const;
};

// The goal for walking to a monster or an NPC. Empty if the scene doesn't contain it. In the guild city each side has
// its own copies of some NPCs: this leads to the given one, while RouteTarget leads to that of the player's side.
std::optional<AutoRouteVO> getThingVo(int32_t scene, int32_t thing);

// The goal of the last place in a text. If the text has two lines with "<br><two>" between them, only the first one
// counts.
std::optional<AutoRouteVO> getAutoVobyTaskStr(std::string_view text);
