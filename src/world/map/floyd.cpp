#include "world/map/floyd.h"

#include "world/map/Grid.h"

namespace {

Cell step(Cell from, Cell to) { return {to.x - from.x, to.y - from.y}; }

std::vector<Cell> turnsOf(const std::vector<Cell>& path) {
    std::vector<Cell> turns;
    for (size_t i = 0; i < path.size(); ++i) {
        bool isEnd = i == 0 || i + 1 == path.size();
        if (isEnd || step(path[i - 1], path[i]) != step(path[i], path[i + 1])) turns.push_back(path[i]);
    }
    return turns;
}

bool isFree(const Grid& grid, Cell from, Cell to) {
    std::vector<Cell> cells = cellsOnLine(from, to);
    return std::all_of(cells.begin() + 1, cells.end() - 1, [&](Cell cell) { return grid.isOpen(cell); });
}

}  // namespace

std::vector<Cell> floyd(const std::vector<Cell>& path, const Grid& grid) {
    std::vector<Cell> smooth = turnsOf(path);
    for (int i = static_cast<int>(smooth.size()) - 1; i >= 0; --i)
        for (int j = 0; j <= i - 2; ++j) {
            if (!isFree(grid, smooth[i], smooth[j])) continue;
            smooth.erase(smooth.begin() + j + 1, smooth.begin() + i);
            i = j;
            break;
        }
    return smooth;
}

std::vector<Cell> cellsOnLine(Cell from, Cell to) {
    bool isSteep = std::abs(to.y - from.y) > std::abs(to.x - from.x);
    auto turned = [&](Cell cell) { return isSteep ? Cell{cell.y, cell.x} : cell; };
    Cell first = turned(from), last = turned(to);
    int width = std::abs(last.x - first.x), height = last.y - first.y, side = last.x > first.x ? 1 : -1;

    std::vector<Cell> cells{from};
    auto add = [&](int x, int y) { cells.push_back(turned({x, y})); };
    if (width > 0 && width == std::abs(height)) {
        int down = height > 0 ? 1 : -1;
        add(first.x, first.y + down);
        add(last.x, last.y - down);
    }
    double slope = width > 0 ? static_cast<double>(height) / width : 0, y = first.y;
    for (int x = first.x + side; x != last.x && width > 0; x += side) {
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
