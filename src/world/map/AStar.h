#pragma once
#include "gamedata/Cell.h"
#include "world/map/BinaryHeap2.h"

#include <array>
#include <span>

struct Grid;

// Finds ways over the grid in eight directions, also between two closed cells that touch at a corner. The servers check
// the steps: of several ways that are as good as each other it must go on finding the same one.
class AStar {
public:
    explicit AStar(const Grid& grid);

    // Leaves the way in `path`, with the first cell and the last. When the goal can't be reached, the way leads to the
    // cell nearest to it, and the answer is false; from a closed cell there is no way at all. `maxStep` is how many
    // neighbours it may look at, or 0 for as many as it takes. `closed` cells are so for this search only; the one that
    // it starts from stays open.
    bool findPath(Cell from, Cell to, int maxStep = 0, std::span<const Cell> closed = {});

    std::vector<Cell> path;

private:
    // What a search knows of a cell. Nothing is cleared between searches: what an older one has written doesn't count.
    struct Node {
        uint32_t state;      // the search that reached it last; a higher number closes it
        uint32_t step : 4;   // that led here from the cell before it
        uint32_t cost : 28;  // of the way to it
    };

    int32_t index(Cell cell) const;
    Cell cellOf(int32_t index) const { return {index / stride_ - 1, index % stride_ - 1}; }
    int32_t distance(Cell cell) const;

    void begin(int32_t from, Cell to, std::span<const Cell> closed);
    int lookAround(int32_t current);
    void reach(int32_t next, Cell cell, uint32_t step, uint32_t cost);
    bool joinFromGoal(int32_t goal);
    void turnAround(int32_t cell, uint32_t step);
    void keepPath(int32_t last);

    int columns_, rows_;
    int32_t stride_;                    // from a cell to the one on its right
    std::array<int32_t, 8> offsets_{};  // the same for each step
    std::vector<Node> nodes_;  // with closed ones around the grid, so that no step has to be tested for leaving it
    BinaryHeap2 open_;
    uint32_t search_ = 0;
    Cell to_;
    int32_t best_ = 0, bestDistance_ = 0;  // the nearest to the goal so far
};
