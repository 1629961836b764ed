#pragma once

// A cell of the grid on which characters walk: its column and row, counted from the upper left corner of the map.
struct Cell {
    int x = 0, y = 0;
    bool operator==(const Cell&) const = default;
};

// A position on the map in pixels, measured from the upper left corner.
struct MapPoint {
    double x = 0, y = 0;
    bool operator==(const MapPoint&) const = default;
};
