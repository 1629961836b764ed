#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Where one can walk in a scene.
struct Grid {
    static constexpr int cellWidth = 60, cellHeight = 40;  // in pixels of the map
    enum Flag : uint8_t {
        FLAG_WALK,
        FLAG_CLOSE,  // the only one that blocks
        FLAG_ALPHA   // who stands there is half hidden
    };

    int xLen = 0, yLen = 0;     // columns and rows
    int width = 0, height = 0;  // of the whole map in pixels
    std::string flags;          // of each cell, column by column

    bool contains(Cell cell) const { return cell.x >= 0 && cell.x < xLen && cell.y >= 0 && cell.y < yLen; }
    size_t index(Cell cell) const { return static_cast<size_t>(cell.x) * yLen + cell.y; }
    // Outside of the grid all is closed.
    Flag flag(Cell cell) const { return contains(cell) ? static_cast<Flag>(flags[index(cell)]) : FLAG_CLOSE; }
    bool isOpen(Cell cell) const { return flag(cell) != FLAG_CLOSE; }

    // A scene's grid file, which stands in the table "mmp" as "s10100.mmp". Nothing when it isn't whole.
    static std::optional<Grid> read(std::string_view file);
    std::string write() const;
};
