#include "world/map/AStar.h"

#include "world/map/Grid.h"

namespace {

constexpr uint32_t closedForever = UINT32_MAX;

// How many neighbours a search without a limit visits before a second search begins at the goal. That is enough for all
// cells of a scene of 200 x 200.
constexpr int longestSearch = 8 * 200 * 200;

struct Step {
    int x, y;
    uint32_t cost;
};
// The steps to the eight neighbours. Their order decides which of several equally good paths is found, so it must stay.
constexpr Step steps[] = {{-1, -1, 14}, {0, -1, 10}, {1, -1, 14}, {-1, 0, 10},
                          {1, 0, 10},   {-1, 1, 14}, {0, 1, 10},  {1, 1, 14}};
constexpr uint32_t stepCount = std::size(steps), noStep = stepCount;
constexpr uint32_t opposite(uint32_t step) { return stepCount - 1 - step; }

}  // namespace

AStar::AStar(const Grid& grid)
    : columns_(grid.xLen),
      rows_(grid.yLen),
      stride_(rows_ + 2),
      nodes_(static_cast<size_t>(columns_ + 2) * stride_, Node{closedForever, noStep, 0}),
      open_(nodes_.size()) {
    for (uint32_t i = 0; i < stepCount; ++i) offsets_[i] = steps[i].x * stride_ + steps[i].y;
    for (int x = 0; x < columns_; ++x)
        for (int y = 0; y < rows_; ++y)
            if (grid.isOpen({x, y})) nodes_[index({x, y})].state = 0;
}

// The index of the cell's node. Cells outside of the grid get a node of the closed border.
int32_t AStar::index(Cell cell) const {
    return (std::clamp(cell.x, -1, columns_) + 1) * stride_ + std::clamp(cell.y, -1, rows_) + 1;
}

// The estimated cost from the cell to the goal. It is too high for diagonal ways on purpose: the search then goes
// straight for the goal and is faster, although the path isn't always the shortest.
int32_t AStar::distance(Cell cell) const { return 10 * (std::abs(cell.x - to_.x) + std::abs(cell.y - to_.y)); }

// Finds a path with the A* algorithm: visits the cells in the order of their estimated costs until the goal is reached.
bool AStar::findPath(Cell from, Cell to, int maxStep, std::span<const Cell> closed) {
    path.clear();
    int32_t current = index(from), goal = index(to);
    if (nodes_[current].state == closedForever) return false;
    begin(current, cellOf(goal), closed);
    const int limit = maxStep ? maxStep : longestSearch;
    int visited = 0;
    while (current != goal) {
        visited += visitNeighbours(current);
        bool isAllVisited = open_.size() == 0;  // then no path leads to the goal
        if (isAllVisited || visited > limit) {
            bool mayContinue = !isAllVisited && !maxStep;
            bool isFound = mayContinue && searchFromGoal(goal);
            keepPath(isFound ? goal : best_);  // otherwise the path leads to the cell nearest to the goal
            return isFound;
        }
        current = open_.pop();
    }
    keepPath(goal);
    return true;
}

// Prepares a new search. `search_` becomes its number: nodes with this number are reached, nodes with higher numbers
// are closed, and nodes with lower numbers weren't reached yet.
void AStar::begin(int32_t from, Cell to, std::span<const Cell> closed) {
    search_ += 2;  // the next number, `search_ + 1`, closes cells for this search only
    for (Cell cell : closed) {
        Node& node = nodes_[index(cell)];
        if (node.state < search_) node.state = search_ + 1;
    }
    to_ = to;
    best_ = from;
    bestDistance_ = distance(cellOf(from));
    nodes_[from] = {search_, noStep, 0};
    open_.clear();
}

// Reaches all neighbours of the cell that aren't closed, and returns their number.
int AStar::visitNeighbours(int32_t current) {
    Cell cell = cellOf(current);
    uint32_t cost = nodes_[current].cost;
    int visited = 0;
    for (uint32_t i = 0; i < stepCount; ++i) {
        int32_t next = current + offsets_[i];
        bool isClosed = nodes_[next].state > search_;
        if (isClosed) continue;
        reach(next, {cell.x + steps[i].x, cell.y + steps[i].y}, i, cost + steps[i].cost);
        ++visited;
    }
    return visited;
}

// Records a path to the cell, unless a cheaper one is known. `step` is its last step.
void AStar::reach(int32_t next, Cell cell, uint32_t step, uint32_t cost) {
    Node& node = nodes_[next];
    bool isReached = node.state == search_;
    if (isReached && node.cost <= cost) return;
    node = {search_, step, cost};
    int32_t distanceLeft = distance(cell), estimate = static_cast<int32_t>(cost) + distanceLeft;
    if (isReached) return open_.rescoreElement(next, estimate);
    open_.push(next, estimate);
    if (distanceLeft < bestDistance_) {
        best_ = next;
        bestDistance_ = distanceLeft;
    }
}

// Completes a search that takes too long: a second search begins at the goal and ends at the first cell that the other
// one has reached. It is quick because it doesn't compare costs. Returns false if the two don't meet, so that there is
// no path.
bool AStar::searchFromGoal(int32_t goal) {
    if (nodes_[goal].state > search_) return false;
    const uint32_t seenFromGoal = search_ + 1;  // this also closes the cell, so that it is visited only once
    nodes_[goal] = {seenFromGoal, noStep, 0};
    std::vector<int32_t> seen{goal};
    for (size_t i = 0; i < seen.size(); ++i)
        for (uint32_t step = 0; step < stepCount; ++step) {
            int32_t next = seen[i] + offsets_[step];
            Node& node = nodes_[next];
            bool isReachedFromStart = node.state == search_;
            if (isReachedFromStart) {
                reversePath(seen[i], opposite(step));
                return true;
            }
            if (node.state > search_) continue;
            node = {seenFromGoal, step, 0};
            seen.push_back(next);
        }
    return false;
}

// The search from the goal has stored its steps in the direction away from the goal. Turns the steps between `cell` and
// the goal round, so that they lead to the goal. `cell` is where the two searches have met, and `step` leads to it from
// the last cell of the search from the start.
void AStar::reversePath(int32_t cell, uint32_t step) {
    while (true) {
        uint32_t before = nodes_[cell].step;
        nodes_[cell].step = step;
        if (before == noStep) return;
        cell -= offsets_[before];
        step = opposite(before);
    }
}

// Writes the path that leads to `last`, by following the steps back to the start.
void AStar::keepPath(int32_t last) {
    path.push_back(cellOf(last));
    while (nodes_[last].step != noStep) {
        last -= offsets_[nodes_[last].step];
        path.push_back(cellOf(last));
    }
    std::ranges::reverse(path);
}
