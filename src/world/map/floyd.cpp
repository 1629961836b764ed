#include "world/map/floyd.h"

#include "world/map/Grid.h"

namespace {

Cell step(Cell from, Cell to) { return {to.x - from.x, to.y - from.y}; }

// The first and the last cell of the path, and those in between at which it changes its direction.
std::vector<Cell> turnsOf(const std::vector<Cell>& path) {
    std::vector<Cell> turns;
    for (size_t i = 0; i < path.size(); ++i) {
        bool isEnd = i == 0 || i + 1 == path.size();
        if (isEnd || step(path[i - 1], path[i]) != step(path[i], path[i + 1])) turns.push_back(path[i]);
    }
    return turns;
}

// Whether a character could walk along the straight line between the two cells.
bool isFree(const Grid& grid, Cell from, Cell to) {
    std::vector<Cell> cells = cellsOnLine(from, to);
    return std::all_of(cells.begin() + 1, cells.end() - 1, [&](Cell cell) { return grid.isOpen(cell); });
}

}  // namespace

// Shortens a path to its ends and the cells at which it has to turn to avoid closed cells.
std::vector<Cell> floyd(const std::vector<Cell>& path, const Grid& grid) {
    std::vector<Cell> turns = turnsOf(path);
    // Begins at the end of the path. For each turn, looks for the earliest turn to which a straight line is free, and
    // removes all turns in between.
    for (int last = static_cast<int>(turns.size()) - 1; last >= 0; --last)
        for (int first = 0; first <= last - 2; ++first) {
            if (!isFree(grid, turns[last], turns[first])) continue;
            turns.erase(turns.begin() + first + 1, turns.begin() + last);
            last = first;
            break;
        }
    return turns;
}

// Returns all cells that the straight line between two cells touches, column by column.
std::vector<Cell> cellsOnLine(Cell from, Cell to) {
    if (from == to) return {from, to};
    // In a steep line x and y are swapped, so that the code below only has to deal with lines that are wider than high.
    bool isSteep = std::abs(to.y - from.y) > std::abs(to.x - from.x);
    auto swapped = [&](Cell cell) { return isSteep ? Cell{cell.y, cell.x} : cell; };
    Cell first = swapped(from), last = swapped(to);
    int width = std::abs(last.x - first.x), height = last.y - first.y, direction = last.x > first.x ? 1 : -1;

    std::vector<Cell> cells{from};
    auto add = [&](int x, int y) { cells.push_back(swapped({x, y})); };
    bool isDiagonal = width == std::abs(height);
    if (isDiagonal) {  // it also touches the cells above or below both ends, at their corners
        int down = height > 0 ? 1 : -1;
        add(first.x, first.y + down);
        add(last.x, last.y - down);
    }

    // In each column between the ends, adds the two cells between which the line passes. If it passes exactly through
    // the middle of a cell, adds this cell and in a sloping line also the cells above and below it.
    double slope = static_cast<double>(height) / width, y = first.y;
    for (int x = first.x + direction; x != last.x; x += direction) {
        y += slope;
        int above = static_cast<int>(std::floor(y)), below = static_cast<int>(std::ceil(y));
        add(x, above);
        if (above != below) add(x, below);
        else if (slope != 0) {
            add(x, above + 1);
            add(x, above - 1);
        }
    }
    cells.push_back(to);
    return cells;
}
