#pragma once
#include "gamedata/Cell.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The cells of a scene's map, and which of them characters can walk on.
struct Grid {
    static constexpr int cellWidth = 60, cellHeight = 40;  // in pixels of the map
    enum Flag : uint8_t {
        FLAG_WALK,
        FLAG_CLOSE,  // nobody can walk there
        FLAG_ALPHA   // behind a building or a tree: a character is drawn translucent there
    };

    int xLen = 0, yLen = 0;     // columns and rows
    int width = 0, height = 0;  // of the whole map in pixels
    std::string flags;          // one byte for each cell, column by column

    bool contains(Cell cell) const { return cell.x >= 0 && cell.x < xLen && cell.y >= 0 && cell.y < yLen; }
    size_t index(Cell cell) const { return static_cast<size_t>(cell.x) * yLen + cell.y; }
    // The flag of a cell. Cells outside of the grid are closed.
    Flag flag(Cell cell) const { return contains(cell) ? static_cast<Flag>(flags[index(cell)]) : FLAG_CLOSE; }
    bool isOpen(Cell cell) const { return flag(cell) != FLAG_CLOSE; }

    // Reads the grid file of a scene, from the table "mmp" with names such as "s10100.mmp". Returns nothing if the file
    // is damaged.
    static std::optional<Grid> read(std::string_view file);
    std::string write() const;
};
