#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

// A place as texts of tasks name it: "(10110,500910001,30,12)" is a monster in a scene. Without a thing it is a cell.
struct RouteTarget {
    int32_t scene = 0, thing = 0, x = 0, y = 0;
    size_t at = 0, size = 0;  // where it stands in the text

    static std::vector<RouteTarget> in(std::string_view text);
};
