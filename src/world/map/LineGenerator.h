#pragma once
#include "gamedata/Cell.h"

// Walks along the straight line between two cells, both included, with one cell for each step on its longer side.
class LineGenerator {
public:
    LineGenerator(Cell from, Cell to);

    bool hasNext() const { return given_ < count; }
    Cell next(int steps = 1);

    const int count;

private:
    Cell at_;
    const Cell side_;
    const int length_, width_;
    int error_;
    const bool isSteep_;
    int given_ = 0;
};
