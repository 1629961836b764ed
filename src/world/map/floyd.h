#pragma once
#include "gamedata/Cell.h"

#include <vector>

struct Grid;

// Shortens a path to the cells at which it turns. Turns are removed too if the straight line that avoids them is free.
// The characters of the game don't need it, because they walk from cell to cell.
std::vector<Cell> floyd(const std::vector<Cell>& path, const Grid& grid);

// All cells that the straight line between the middles of two cells touches, including both ends.
std::vector<Cell> cellsOnLine(Cell from, Cell to);
