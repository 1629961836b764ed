#pragma once
#include "gamedata/Cell.h"

#include <vector>

struct Grid;

// Leaves of a way only the cells where it turns, and straightens it wherever a line between two of them is free.
// Figures walk cell by cell and don't need it.
std::vector<Cell> floyd(const std::vector<Cell>& path, const Grid& grid);

// All cells that a line touches.
std::vector<Cell> cellsOnLine(Cell from, Cell to);
