#pragma once
#include "gamedata/AutoRouteVO.h"

#include <string>
#include <string_view>
#include <vector>

// A place as texts of tasks name it: "(10110,500910001,30,12)" is a monster in a scene. Without a thing it is a cell.
struct RouteTarget {
    // Two things that are no rows: a companion of a story, and what is left of a monster.
    static constexpr int32_t companion = 100, corpse = 101;

    int32_t scene = 0, thing = 0, x = 0, y = 0;
    size_t at = 0, size = 0;  // where it stands in the text

    static std::vector<RouteTarget> in(std::string_view text);

    // Where it is, as the table of scenes says; nothing for a thing that isn't there.
    std::optional<AutoRouteVO> route() const;
    // What it is called, or else the scene.
    std::string name() const;
};

// To this very thing, also where each side of the guild city has one of its own.
std::optional<AutoRouteVO> getThingVo(int32_t scene, int32_t thing);

// Where a text leads: to its last place. Of two lines that both lead somewhere ("<br><two>") the first counts.
std::optional<AutoRouteVO> getAutoVobyTaskStr(std::string_view text);
