#pragma once

// A place on the path grid: column and row, from the upper left corner on.
struct Cell {
    int x = 0, y = 0;
    bool operator==(const Cell&) const = default;
};

// A place on the map in pixels, from its upper left corner on.
struct MapPoint {
    double x = 0, y = 0;
    bool operator==(const MapPoint&) const = default;
};
