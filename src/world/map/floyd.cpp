#include "world/map/floyd.h"

#include "world/map/Grid.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

Cell step(Cell from, Cell to) { return {to.x - from.x, to.y - from.y}; }

void keepTurns(std::vector<Cell>& path) {
    for (size_t i = path.size() - 2; i > 0; --i)
        if (step(path[i - 1], path[i]) == step(path[i], path[i + 1])) path.erase(path.begin() + i);
}

bool isFree(const Grid& grid, Cell from, Cell to) {
    std::vector<Cell> cells = cellsOnLine(from, to);
    return std::all_of(cells.begin() + 1, cells.end() - 1, [&](Cell cell) { return grid.isOpen(cell); });
}

}  // namespace
