#pragma once
#include "gamedata/Cell.h"
#include "world/map/BinaryHeap2.h"

#include <array>
#include <span>

struct Grid;

// Finds paths over the grid with the A* algorithm. Steps go in eight directions, also diagonally between two closed
// cells. If several paths are equally good, it must always find the same one, because the server checks the steps of
// the player.
class AStar {
public:
    explicit AStar(const Grid& grid);

    // Writes the path into `path`, including the first and the last cell. Returns false if the goal can't be reached.
    // Then the path leads to the cell nearest to the goal; it is empty if the start itself is closed. `maxStep` limits
    // how many neighbours the search looks at; 0 is no limit. The cells in `closed` are closed for this search only,
    // and the start may be among them.
    bool findPath(Cell from, Cell to, int maxStep = 0, std::span<const Cell> closed = {});

    std::vector<Cell> path;

private:
    // Stores how the search has reached a cell, and at what cost. The nodes aren't cleared between two searches.
    // Instead, each search has a higher number, and a node with a lower number counts as not reached yet.
    struct Node {
        uint32_t state;  // the number of the search that has reached the cell; if it is higher than `search_`: closed
        uint32_t step : 4;   // the step that leads here from the previous cell of the path; an index into `steps`
        uint32_t cost : 28;  // of the path up to here; 10 for each straight step and 14 for a diagonal one
    };

    int32_t index(Cell cell) const;
    Cell cellOf(int32_t index) const { return {index / stride_ - 1, index % stride_ - 1}; }
    int32_t distance(Cell cell) const;

    void begin(int32_t from, Cell to, std::span<const Cell> closed);
    int visitNeighbours(int32_t current);
    void reach(int32_t next, Cell cell, uint32_t step, uint32_t cost);
    bool searchFromGoal(int32_t goal);
    void reversePath(int32_t cell, uint32_t step);
    void keepPath(int32_t last);

    int columns_, rows_;
    int32_t stride_;                    // difference between the indexes of a cell and its right neighbour
    std::array<int32_t, 8> offsets_{};  // difference between the indexes of a cell and its neighbour, for each step
    std::vector<Node> nodes_;           // with a border of closed nodes, so that no step can leave the grid
    BinaryHeap2 open_;                  // the cells that are reached, but whose neighbours weren't visited yet
    uint32_t search_ = 0;               // the number of the current search
    Cell to_;
    int32_t best_ = 0, bestDistance_ = 0;  // the reached cell that is nearest to the goal, and its distance
};
